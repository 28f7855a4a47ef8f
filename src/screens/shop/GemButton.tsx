import { signal } from "@preact/signals";
import { Button } from "../../ui/Button";
import { gemBalance, requireGems } from "../../ui/payGems";
import { Picture } from "../../ui/Reward";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";

interface GemButtonProps {
  price: number;
  /** Also for a player who has too few: `requireShopGems` asks them. */
  onClick: () => unknown;
}

export const GemButton = ({ price, onClick }: GemButtonProps) => (
  <Button look={gemBalance.value >= price ? "primary" : "unaffordable"} buys size="small" onClick={onClick}>
    <Picture src={RESOURCE_ICONS.gem} size={22} />
    {price}
  </Button>
);

/** Opens the question whether the player wants more gems. */
export const isOutOfGems = signal(false);

/** Answers whether the player can pay in the shop. Who can't is asked whether they want more gems. */
export const requireShopGems = (price: number) => {
  const ask = () => {
    isOutOfGems.value = true;
  };
  return requireGems(price, ask, () => gemBalance.peek());
};
