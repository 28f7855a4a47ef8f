/*
 * Shows a card that opens the Freecash dialog, and nothing at all once the player's status has
 * reached the signed-up mark.
 */
import { Loc } from "../../core/texts/loc";
import { showFreecash } from "../../live/dialogRequests";
import { playerValue } from "../../simulation/playerSignals";
import { Button } from "../../ui/Button";
import { ShopCard, type ShopItemProps } from "./ShopCard";

/**
 * The card goes at this status and stays away at higher ones, as the check is for less than 2.
 */
const SIGNED_UP = 2;
/**
 * A player without the flag counts as 0 and so sees the card.
 */
const status = playerValue(({ proto }) => proto.flags.freecash_status ?? 0);

/** Leads to the partner who pays players for playing, until they have been there. */
export const ShopItemFreecash = ({ item }: Pick<ShopItemProps, "item">) =>
  status.value < SIGNED_UP ? (
    <ShopCard look="line">
      <img src="/assets/freecash/freecashlogo_icon.png" alt="" width={56} height={56} />
      <div>
        <h2>{item.name}</h2>
        <p>{Loc.get("IAP", "freecash_benefit_money_title")}</p>
      </div>
      <Button look="primary" size="small" haptic="medium" onClick={() => showFreecash(true)}>
        {Loc.get("IAP", "freecash_cta_button")}
      </Button>
    </ShopCard>
  ) : null;
