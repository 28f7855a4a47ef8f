import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { provide, type Services } from "../core/services";
import { TimeManager } from "../core/timeManager";
import { runtime } from "../platform/runtime";
import { ComponentSetSchema, PlayerSchema } from "../schema/generated/game_pb";
import { ET_NAME_TO_ID } from "../schema/knownTemplates";
import { gameState } from "./gameState";
import { Player } from "./player";
import { RandomManager } from "./random";
import { RequirementManager } from "./requirements";

interface TestWorld {
  /** Milliseconds since 1970. */
  now?: number;
  /** Components by template id. A template that the code doesn't know by name is called "template_<id>". */
  templates?: Record<number, MessageInitShape<typeof ComponentSetSchema>>;
  player?: MessageInitShape<typeof PlayerSchema>;
}

const knownNames = Object.fromEntries(Object.entries(ET_NAME_TO_ID).map(([name, id]) => [id, name]));

/** For tests: a loaded player, and the managers that his state needs, over content made up on the spot. */
export function startTestWorld({ now = 1_750_000_000_000, templates = {}, player }: TestWorld = {}): Player {
  const content = Object.entries(templates).map(([id, components]) => ({
    id: Number(id),
    entityTemplateId: knownNames[id] ?? `template_${id}`,
    components: create(ComponentSetSchema, components),
  }));
  const byId = (id: number) => content.find((template) => template.id === id);
  const byName = (name: string) => content.find((template) => template.entityTemplateId === name);
  provide("content", {
    getTemplateById: byId,
    getTemplateByName: byName,
    resolveEntityName: (id: number) => byId(id)?.entityTemplateId,
    resolveEntityId: (name: string) => byName(name)?.id,
  } as unknown as Services["content"]);

  runtime.now = () => now;
  provide("time", new TimeManager());
  gameState.player = new Player(create(PlayerSchema, { id: 7n, globalRngSeed: 1, ...player }));
  provide("requirements", new RequirementManager());
  const random = new RandomManager();
  random.init(gameState.player.proto);
  provide("random", random);
  return gameState.player;
}
