/** What tests of the tutorial share: the services that it calls, with scripts of the test's own. */

import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { provide, services } from "../../core/services";
import { TimeManager } from "../../core/timeManager";
import { PlayerSchema, UxScriptComponentSchema } from "../../schema/generated/game_pb";
import { gameState } from "../../simulation/gameState";
import { Player } from "../../simulation/player";
import { RequirementManager } from "../../simulation/requirements";
import { FtueEventBus } from "./eventBus";
import { FtueManager } from "./manager";

export type Script = MessageInitShape<typeof UxScriptComponentSchema>;

/** A new player, and the scripts by name. A template's id is its place in the list. */
export async function loadTutorial(
  scripts: Record<string, Script>,
  tags: Record<string, string[]> = {},
): Promise<FtueManager> {
  const names = Object.keys(scripts);
  provide("content", {
    getTemplatesByTag: (tag: string) =>
      names.map((name) => ({
        entityTemplateId: name,
        tags: [tag, ...(tags[name] ?? [])],
        components: { uxscript: create(UxScriptComponentSchema, scripts[name]) },
      })),
    resolveEntityName: (id: number) => names[id],
  } as never);
  gameState.player = new Player(create(PlayerSchema));
  provide("simulation", { persistenceEnabled: true, enqueue: async () => ({}) } as never);
  provide("requirements", new RequirementManager());
  provide("time", new TimeManager());
  provide("ftueEvents", new FtueEventBus());
  const ftue = new FtueManager();
  provide("ftue", ftue);
  await ftue.init();
  return ftue;
}

export const send = (type: string, id?: string) => services.ftueEvents.emit({ type, id });
