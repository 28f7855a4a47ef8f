/*
 * Sets up the services that a player's state leans on, from plain literals in place of real
 * content. The literals are encoded as a protobuf content set and read back by the ContentManager;
 * only then is the player made and put into gameState, and the random numbers start from that
 * player's data. The services and gameState are shared by the whole program, so one world stands
 * at a time.
 */
import { create, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { ContentManager } from "../core/content/contentManager";
import { Preferences } from "../core/preferences";
import { provide } from "../core/services";
import { TimeManager } from "../core/timeManager";
import { runtime } from "../platform/runtime";
import { type ComponentSetSchema, ContentSetSchema, PlayerSchema } from "../schema/generated/game_pb";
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
  /** Template ids by tag. */
  tags?: Record<string, number[]>;
  player?: MessageInitShape<typeof PlayerSchema>;
}

/**
 * Turns the table round, to look names up by id; of two names with the same id the later one
 * stays.
 */
const knownNames = Object.fromEntries(Object.entries(ET_NAME_TO_ID).map(([name, id]) => [id, name]));

/** For tests: a loaded player, and the managers that their state needs, over content made up on the spot. */
export function startTestWorld(world: TestWorld = {}): Player {
  const { now = 1_750_000_000_000, templates = {}, tags = {}, player } = world;
  // The clock stands still at this number, so tests move time only by the dates they pass in.
  runtime.now = () => now;
  provide("time", new TimeManager());
  provide("preferences", new Preferences());

  // Object.entries hands over keys as strings, so an id needs Number where the schema wants a
  // number.
  const mapped = <T, R>(record: Record<string, T>, change: (value: T, key: string) => R) =>
    Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value, key)]));
  const content = new ContentManager();
  content.deserializeContentSet(
    toBinary(
      ContentSetSchema,
      create(ContentSetSchema, {
        entityTemplates: mapped(templates, (components, id) => ({
          entityTemplateId: Number(id),
          components,
        })),
        index: {
          entityIdToName: mapped(templates, (_, id) => knownNames[id] ?? `template_${id}`),
          entityTemplateByTag: mapped(tags, (entityTemplateIds) => ({ entityTemplateIds })),
        },
      }),
    ),
  );
  provide("content", content);

  // The spread comes last, so a test's own id or seed wins over these two.
  gameState.player = new Player(create(PlayerSchema, { id: 7n, globalRngSeed: 1, ...player }));
  provide("requirements", new RequirementManager());
  const random = new RandomManager();
  random.init(gameState.player.proto);
  provide("random", random);
  return gameState.player;
}
