/*
 * Shows the rewards of a request from `genericRewardsStore` on a layer over the whole screen,
 * where a tap answers the request. Grants of counters are left out of the list, and the rest
 * become cells with a picture and a label.
 */
import { useEffect } from "preact/hooks";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { genericRewardsStore, type RewardGrantView } from "../../monetization/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";
import { Cheer, FullScreenOverlay } from "../../ui/Overlay";
import { playSfx } from "../../ui/pressFeedback";
import { RewardCell } from "../../ui/Reward";
import { resourceIcon } from "../../ui/resourceIcons";
import { useDialogRequest } from "../../ui/useDialogRequest";
import { grantLabel, isExpiring } from "./grantLabel";
import styles from "./rewards.module.css";

/** What the player has just got. */
export function GenericRewardsDialog() {
  const { request, answer } = useDialogRequest(genericRewardsStore);
  useEffect(() => {
    // Tied to the request, so the sound is played once for each and not again at other renders.
    // The change back to null stays silent.
    if (request) playSfx(SfxId.CashRegister2);
  }, [request]);
  return (
    <FullScreenOverlay
      open={request !== null}
      label={Loc.get("Events", "event_rewards_title")}
      confetti
      onTap={() => answer()}
    >
      <Cheer>{request?.title}</Cheer>
      <div class={styles.items}>
        {request?.grants
          .filter(({ grantType }) => grantType !== GrantType.CounterGrant)
          .map((grant, index) => (
            <Reward key={index} grant={grant} index={index} />
          ))}
      </div>
      <p class={styles.hint}>{Loc.get("PlatformGame", "rewards_tap_continue")}</p>
    </FullScreenOverlay>
  );
}

/**
 * The index counts only the rewards that are shown, as the counters are filtered out before it is
 * given. With a counter between two others, those two get 0 and 1.
 */
function Reward({ grant, index }: { grant: RewardGrantView; index: number }) {
  const { grantType, grantSubjectId } = grant;
  // Time without ads has a fixed picture and a name of its own; for other grants the picture is
  // looked up by their subject.
  const isAdFree = grantType === GrantType.ExtendAdFreeGrant;
  return (
    <RewardCell
      icon={isAdFree ? "/assets/shop/AdsFree.png" : resourceIcon(grantSubjectId, "gem")}
      name={isAdFree ? Loc.get("Scraped", "scraped_ads_free") : undefined}
      size={72}
      expiring={isExpiring(grant)}
      index={index}
    >
      {grantLabel(grant)}
    </RewardCell>
  );
}
