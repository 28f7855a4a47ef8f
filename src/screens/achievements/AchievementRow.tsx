/*
 * Draws an achievement as a card with its text, progress and reward, steered by isComplete and
 * isClaimable of the view model. Progress and ClaimButton are exported because the daily goals
 * build their own cards from them. A claim leaves through onClaim, together with the place of the
 * pressed button on the screen.
 */
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Card } from "../../ui/Card";
import { DoneMark } from "../../ui/marks";
import { ProgressBar } from "../../ui/ProgressBar";
import { Chest, Picture } from "../../ui/Reward";
import { resourceIcon } from "../../ui/resourceIcons";
import styles from "./AchievementRow.module.css";
import { type AchievementVM, formatAmount } from "./achievementVM";
import type { Claim } from "./useClaim";

interface AchievementRowProps {
  vm: AchievementVM;
  onClaim: Claim;
  /** With its name, as the tasks of the day have them. */
  compact?: boolean;
}

/**
 * A compact row shows name and description until it's complete, then the name alone. Completion
 * also replaces the claim button and the rewards with the done mark.
 */
export const AchievementRow = ({ vm, onClaim, compact }: AchievementRowProps) => {
  const { isComplete, isClaimable } = vm;
  const looks = [styles.row, compact && styles.compact, isComplete && styles.complete];
  return (
    <Card
      label={vm.description}
      class={[...looks, isClaimable && styles.claimable].filter(Boolean).join(" ")}
    >
      <div class={styles.text}>
        {compact && <b>{vm.name}</b>}
        {!(compact && isComplete) && <p>{vm.description}</p>}
        {!isComplete && <Progress vm={vm} />}
      </div>
      <div class={styles.side}>
        {isComplete ? (
          <DoneMark />
        ) : (
          <>
            {isClaimable && <ClaimButton vm={vm} onClaim={onClaim} />}
            <Rewards vm={vm} />
          </>
        )}
      </div>
    </Card>
  );
};

/**
 * The score is shown against the goal's score, and the colour turns to brass once the reward can
 * be claimed.
 */
export const Progress = ({ vm }: { vm: AchievementVM }) => (
  <ProgressBar
    of={vm.description}
    value={vm.score}
    max={vm.goalScore}
    color={vm.isClaimable ? "brass" : "kelp"}
  />
);

/**
 * showFirstClaim on the achievements page looks for the data-claim attribute to scroll to a
 * waiting reward, so it must stay on this button.
 */
export const ClaimButton = ({ vm, onClaim }: Pick<AchievementRowProps, "vm" | "onClaim">) => (
  <Button
    look="primary"
    size="small"
    data-claim
    sfx={SfxId.AwardPopup}
    onClick={({ currentTarget }) => {
      services.haptics.notification();
      // The rectangle is measured at the press, before the claim can redraw or move the row.
      return onClaim(vm, (currentTarget as Element).getBoundingClientRect());
    }}
  >
    {Loc.get("Achievements", "claim_button")}
  </Button>
);

/**
 * A chest stands for the whole reward: with a chestType, the amounts aren't listed. Otherwise
 * resourceEtid is the key, so a resource should occur once.
 */
const Rewards = ({ vm: { chestType, rewards } }: { vm: AchievementVM }) =>
  chestType ? (
    <Chest type={chestType} size={52} />
  ) : (
    <div class={styles.rewards}>
      {rewards.map(({ resourceEtid, amount }) => (
        <span key={resourceEtid}>
          <Picture src={resourceIcon(resourceEtid, "xp")} size={20} />+{formatAmount(amount)}
        </span>
      ))}
    </div>
  );
