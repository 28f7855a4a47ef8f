/*
 * Lays out the granted rewards next to one another, each with its icon and amount, and lets them
 * pop up in turn.
 */
import type { RewardGrantView } from "../../monetization/dialogRequests";
import { RewardCell } from "../../ui/Reward";
import { resourceIcon } from "../../ui/resourceIcons";
import styles from "./rewards.module.css";

interface RewardItemsProps {
  grants: RewardGrantView[];
  /** Milliseconds until the first appears, and between one and the next. */
  delay?: number;
  step: number;
}

/**
 * With three grants --to-middle is 1, 0 and -1, the signed distance of each from the middle. A
 * delay of 150 and a step of 100 start them at 150, 250 and 350 ms.
 */
export const RewardItems = ({ grants, delay = 0, step }: RewardItemsProps) => (
  <div class={styles.items}>
    {grants.map(({ grantSubjectId, grantAmount }, index) => (
      <div
        key={index}
        class={styles.pop}
        style={{
          "--to-middle": (grants.length - 1) / 2 - index,
          animationDelay: `${delay + index * step}ms`,
        }}
      >
        <RewardCell icon={resourceIcon(grantSubjectId, "present")} size={72}>
          ×{grantAmount}
        </RewardCell>
      </div>
    ))}
  </div>
);
