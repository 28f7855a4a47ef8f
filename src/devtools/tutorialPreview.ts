import { create } from "@bufbuild/protobuf";
import { isProvided, services } from "../core/services";
import type { TutorialDriver } from "../match/tutorial/engine";
import { narratorPoses } from "../match/tutorial/speech";
import { UXHighlightElementSchema } from "../schema/generated/game_pb";

const SCRIPT = "__ftue_test__";

export const isPreviewRunning = (): boolean =>
  isProvided("ftue") && services.ftue.activeDriver?.scriptEtid === SCRIPT;

interface PreviewOptions {
  /** What it points at; without it, the narrator only speaks. */
  target: string;
  pose: string;
  arrowDirection: string;
  text: string;
  stop(): void;
}

/** Looks like a tutorial step, and does nothing to the player. */
export function createPreview({ target, pose, arrowDirection, text, stop }: PreviewOptions): TutorialDriver {
  const elements = target ? [create(UXHighlightElementSchema, { name: target, arrowDirection })] : [];
  return {
    scriptEtid: SCRIPT,
    isActive: true,
    currentAction: null,
    currentStateIndex: 0,
    currentActionIndex: 0,
    highlightElements: elements,
    highlightKeys: elements.map(({ name }) => name),
    showBackdrop: true,
    backdropOpacity: 0.7,
    speech: {
      text,
      place: "top",
      narrator: narratorPoses[pose],
      dice: [],
      // Nothing else could be tapped to end it.
      hasContinueButton: !target,
    },
    onComplete: null,
    start() {},
    advance: stop,
    forceComplete: stop,
  };
}
