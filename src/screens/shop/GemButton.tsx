import { signal } from "@preact/signals";
import { KnownETs } from "../../schema/knownTemplates";
import { playerValue } from "../../simulation/playerSignals";
import { Button } from "../../ui/Button";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";

export const gemBalance = playerValue((player) => player.getWalletBalance(KnownETs.PremiumCurrency));

interface GemButtonProps {
  price: number;
  /** Also for a player who can't pay: `canPay` then asks whether they want more gems. */
  onClick: () => unknown;
}

export const GemButton = ({ price, onClick }: GemButtonProps) => (
  <Button look={gemBalance.value >= price ? "primary" : "unaffordable"} size="small" onClick={onClick}>
    <img src={RESOURCE_ICONS.gem} alt="" width={22} height={22} />
    {price}
  </Button>
);

/** Opens the question whether the player wants more gems. */
export const isOutOfGems = signal(false);

export function canPay(price: number): boolean {
  isOutOfGems.value = gemBalance.peek() < price;
  return !isOutOfGems.peek();
}
