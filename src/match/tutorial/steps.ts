/** What a single action of a tutorial script does, and what ends it. */

import { Log } from "../../core/log";
import type { UXScriptAction, UXScriptValidViewEvent } from "../../schema/generated/game_pb";
import type { FtueEvent } from "./eventBus";

type Kind = UXScriptAction["Action"];
type KindName = NonNullable<Kind["case"]>;
type Payload<Name extends KindName> = Extract<Kind, { case: Name }>["value"];

export interface FtueActionHandler<Name extends KindName = KindName> {
  begin(payload: Payload<Name>): void;
  onComplete?(): void;
}

/** The word that the running action holds, if it holds one. */
export let lockedWord: string | null = null;

/** The other kinds have nothing to do: the overlay draws them, or they only wait. */
const actionHandlers: { [Name in KindName]?: FtueActionHandler<Name> } = {
  gameInput: {
    begin: ({ enabled }) => Log.Info(`[GameInputAction] game input ${enabled ? "enabled" : "disabled"}`),
  },
  lockWord: {
    begin({ word }) {
      lockedWord = word;
      Log.Info(`[LockWordAction] locked word: ${word}`);
    },
    onComplete() {
      lockedWord = null;
    },
  },
};

export function resolveActionHandler({ Action }: UXScriptAction): FtueActionHandler | undefined {
  return Action.case && (actionHandlers[Action.case] as FtueActionHandler | undefined);
}

type AwaitedEvent = Pick<UXScriptValidViewEvent, "eventName" | "eventCriteria">;

const TAP_ANYWHERE: AwaitedEvent = { eventName: "TapAnywhere", eventCriteria: "" };

/** The events that end an action; one that names none ends at once. */
export function resolveAdvancementCriteria(action: UXScriptAction): readonly AwaitedEvent[] {
  const awaited = action.AdvancementCriteria.value?.events ?? [];
  if (awaited.length > 0) return awaited;
  const hasContinueButton =
    action.Action.case === "tutorialOverlay" && action.Action.value.showContinueButton;
  return hasContinueButton ? [TAP_ANYWHERE] : [];
}

export function matches({ type, id }: FtueEvent, { eventName, eventCriteria }: AwaitedEvent): boolean {
  return type === eventName && (eventCriteria === "" || id === undefined || id === eventCriteria);
}
