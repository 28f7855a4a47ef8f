import { contentText } from "../../core/texts/loc";
import { UxTutorialOverlayType as Place, type UXScriptAction } from "../../schema/generated/game_pb";

/** What the narrator says at a step, and from where. */
export interface Speech {
  /** Empty where she lets the screen speak for itself. */
  text: string;
  place: "top" | "center" | "bottom";
  /** Her pose, where the step shows her. */
  narrator?: string;
  hasContinueButton: boolean;
  /** The numbers on the dice that its arrows point at. */
  dice: readonly string[];
}

const places: { [type in Place]?: Speech["place"] } = {
  [Place.TopCenter]: "top",
  [Place.BottomCenter]: "bottom",
  [Place.HalfBottomCenter]: "bottom",
};

/** Her poses, as content names them, with those of her pictures. */
export const narratorPoses: Record<string, string> = {
  NarratorIdle: "idle",
  NarratorPoint: "point",
  NarratorThumbsUp: "thumbsup",
  NarratorWink: "wink",
};

export function readSpeech(action: UXScriptAction | null): Speech | null {
  if (action?.Action.case !== "tutorialOverlay") return null;
  const { bodyText, overlayType, gestureType, showContinueButton } = action.Action.value;
  return {
    text: contentText(bodyText),
    place: places[overlayType] ?? "center",
    narrator: narratorPoses[gestureType],
    hasContinueButton: showContinueButton,
    dice: action.highlightElements.flatMap(({ arrowTargetKeys }) => arrowTargetKeys),
  };
}
