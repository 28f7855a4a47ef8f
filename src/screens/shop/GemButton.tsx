import { signal } from "@preact/signals";
import { Button } from "../../ui/Button";
import { gemBalance } from "../../ui/payGems";
import { Picture } from "../../ui/Reward";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";

interface GemButtonProps {
  price: number;
  /** Also for a player who has too few: `askForGems` is for them. */
  onClick: () => unknown;
}

export const GemButton = ({ price, onClick }: GemButtonProps) => (
  <Button look={gemBalance.value >= price ? "primary" : "unaffordable"} size="small" onClick={onClick}>
    <Picture src={RESOURCE_ICONS.gem} size={22} />
    {price}
  </Button>
);

/** Opens the question whether the player wants more gems. */
export const isOutOfGems = signal(false);

export const askForGems = () => {
  isOutOfGems.value = true;
};
