/*
 * Sets up a game for tests of achievements, so that a test need only write down what is special
 * about its own. `startAchievements` wraps the given records into templates, tags them, starts the
 * game and then runs the manager's `init`, which has to come last. `submitTurn` reports the event
 * that achievements count by default, and `tiers` makes goals whose rewards show in coins which of
 * them were paid.
 */
import type { MessageInitShape } from "@bufbuild/protobuf";
import { DAY_MS } from "../../core/timeUnits";
import {
  type AchievementComponentSchema,
  type AchievementGroupComponentSchema,
  AchievementScoreActionType,
  GrantType,
  type PlayerSchema,
} from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { NOW, startTestGame } from "../handlers/testGame";
import { AchievementsManager } from "./achievementsManager";
import { scoreAchievements } from "./scoreAchievements";

type Achievement = MessageInitShape<typeof AchievementComponentSchema>;
type Group = MessageInitShape<typeof AchievementGroupComponentSchema>;

export const COINS = 1;
export const CHEST = 2;

export const coins = (grantAmount: number) => ({
  grantType: GrantType.ResourceGrant,
  grantSubjectId: COINS,
  grantAmount,
});

/** Each goal pays as many coins as it takes. */
export const tiers = (...scores: number[]) =>
  scores.map((score) => ({ goals: [{ score, rewards: [coins(score)] }] }));

/**
 * Shared by the default of the achievements and by `submitTurn`, so that the two can't drift
 * apart.
 */
const scoreAction = { type: AchievementScoreActionType.SubmitTurn };

export const submitTurn = () => scoreAchievements(scoreAction.type);

/**
 * Object keys are strings, but the tags need template ids as numbers.
 */
const idsOf = (records: object) => Object.keys(records).map(Number);

/** For tests: a game with these achievements. What doesn't say how it is scored counts the turns submitted. */
export async function startAchievements(
  achievements: Record<number, Achievement>,
  player: MessageInitShape<typeof PlayerSchema> = { dauDate: Math.floor(NOW / DAY_MS) },
  groups: Record<number, Group> = {},
) {
  const manager = new AchievementsManager();
  // Puts each record under the name of its component and keeps its id.
  const wrapped = (records: Record<number, object>, wrap: (record: object) => object) =>
    Object.fromEntries(Object.entries(records).map(([id, record]) => [id, wrap(record)]));
  // Achievements and groups are spread in last, so an id that equals `COINS`, `CHEST` or one of
  // the known templates would replace that template, and a group would replace an achievement of
  // the same id. An achievement's own `scoreAction` wins over the default. A `player` that is
  // passed in replaces the default as a whole, `dauDate` included.
  const game = startTestGame(
    {
      templates: {
        [COINS]: { resource: {} },
        [KnownETs.Xp]: { resource: {} },
        [CHEST]: { lootTable: { rolls: [{ outcomes: [{ grants: [coins(5)] }] }] } },
        [KnownETs.FeatureAchievements]: {},
        ...wrapped(achievements, (achievement) => ({ achievement: { scoreAction, ...achievement } })),
        ...wrapped(groups, (achievementGroup) => ({ achievementGroup })),
      },
      tags: { Achievement: idsOf(achievements), AchievementGroup: idsOf(groups) },
      player,
    },
    { achievements: manager },
  );
  await manager.init();
  // `stateOf` looks the state up at each call, so it shows what the latest command did.
  return { ...game, manager, stateOf: (id: number) => game.player.proto.achievementStates[id] };
}
