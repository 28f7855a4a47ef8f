import { signal } from "@preact/signals";
import { Button } from "../../ui/Button";
import { gemBalance } from "../../ui/payGems";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";

interface GemButtonProps {
  price: number;
  /** Also for a player who has too few: `askForGems` is for them. */
  onClick: () => unknown;
}

export const GemButton = ({ price, onClick }: GemButtonProps) => (
  <Button look={gemBalance.value >= price ? "primary" : "unaffordable"} buys size="small" onClick={onClick}>
    <img src={RESOURCE_ICONS.gem} alt="" width={22} height={22} />
    {price}
  </Button>
);

/** Opens the question whether the player wants more gems. */
export const isOutOfGems = signal(false);

export const askForGems = () => {
  isOutOfGems.value = true;
};
