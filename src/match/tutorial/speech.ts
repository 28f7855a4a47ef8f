import { contentText } from "../../core/texts/loc";
import { UxTutorialOverlayType as Place, type UXScriptAction } from "../../schema/generated/game_pb";

/** What the narrator says at a step, and from where. */
export interface Speech {
  /** Empty where she lets the screen speak for itself. */
  text: string;
  place: "top" | "center" | "bottom";
  /** Her picture, where the step shows her. */
  narrator?: string;
  hasContinueButton: boolean;
}

const places: { [type in Place]?: Speech["place"] } = {
  [Place.TopCenter]: "top",
  [Place.BottomCenter]: "bottom",
  [Place.HalfBottomCenter]: "bottom",
};

/** Her poses, as content names them, with the names of their pictures. */
export const narratorPoses: Record<string, string> = {
  NarratorIdle: "idle",
  NarratorPoint: "point",
  NarratorThumbsUp: "thumbsup",
  NarratorWink: "wink",
};

/** `kind`: "gif" where she moves, "png" where she stands still. */
export const pictureOfPose = (pose: string, kind = "gif"): string =>
  `/assets/common/narrator/narrator_${pose}.${kind}`;

export const narratorPictures = Object.values(narratorPoses).map((pose) => pictureOfPose(pose));

export function readSpeech(action: UXScriptAction | null): Speech | null {
  if (action?.Action.case !== "tutorialOverlay") return null;
  const { bodyText, overlayType, gestureType, showContinueButton } = action.Action.value;
  const pose = narratorPoses[gestureType];
  return {
    text: contentText(bodyText),
    place: places[overlayType] ?? "center",
    narrator: pose && pictureOfPose(pose),
    hasContinueButton: showContinueButton,
  };
}
