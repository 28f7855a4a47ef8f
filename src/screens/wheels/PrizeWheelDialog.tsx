/*
 * Opens a wheel paid for with a video while prizeWheelStore holds a request. The request's fields
 * go to OneSpinWheel, with watchVideo as the way to pay, and what it reports on closing is counted
 * and then given as the answer.
 */
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { type PrizeWheelRequest, prizeWheelStore } from "../../live/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import { FullScreenOverlay } from "../../ui/Overlay";
import { VideoIcon } from "../../ui/Reward";
import { useDialogRequest } from "../../ui/useDialogRequest";
import { OneSpinWheel } from "./OneSpinWheel";
import { watchVideo } from "./prizes";

const text = (key: string) => Loc.get("PlatformGame", key);

const names: Record<number, string> = {
  [KnownETs.FeaturePrizeWheel]: "highcpm",
  [KnownETs.PrizeWheelGameFinished]: "game_finished",
};

/** The wheel that costs a video. */
export function PrizeWheelDialog() {
  // The request is also the key of VideoWheel, so another request object mounts a new wheel
  // instead of taking over the state of the last.
  const { request, answer } = useDialogRequest(prizeWheelStore);
  return (
    <FullScreenOverlay open={request !== null} label={text("prize_wheel_title")}>
      {request && <VideoWheel key={request} {...request} answer={answer} />}
    </FullScreenOverlay>
  );
}

interface VideoWheelProps extends PrizeWheelRequest {
  answer: (spun: boolean) => void;
}

function VideoWheel({ etid, variant, source, shouldShowAbandonWarning, answer }: VideoWheelProps) {
  // Just "deluxe" gets the deluxe look, but whatever isn't "standard" puts the jackpot first.
  const isDeluxe = variant === "deluxe";
  // Both counts carry whether the wheel was accepted; the second is sent just for requests that
  // ask for the abandon warning.
  const close = (accepted: boolean) => {
    const count = (action: string, type: string) =>
      Stats.Count(action, { [StatsProp.type]: type, [StatsProp.accepted]: accepted });
    count(StatsAction.view_roulette_popup, names[etid] ?? "default");
    if (shouldShowAbandonWarning) count(StatsAction.view_high_cpm_rv, "roulette");
    answer(accepted);
  };
  return (
    <OneSpinWheel
      etid={etid}
      title={text("prize_wheel_title")}
      eyebrow={isDeluxe && text("prize_wheel_deluxe")}
      variant={isDeluxe ? "deluxe" : "standard"}
      jackpotFirst={variant !== "standard"}
      pay={() => watchVideo(source, "[PrizeWheelDialog] Ad failed or unavailable")}
      onclose={close}
    >
      <VideoIcon />
      {text("prize_wheel_free_spin")}
    </OneSpinWheel>
  );
}
