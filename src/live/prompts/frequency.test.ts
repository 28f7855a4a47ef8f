/*
 * Checks the frequency rules against a test game whose clock stands at NOW. The two tables hold
 * showings that must be allowed and refused, and they compare the reason as well, so a case passes
 * only if the expected rule decided it, with the expected numbers. Two further tests cover what
 * recordSeen writes and how an experiment's rules are chosen. Many cases sit exactly on a limit or
 * one second short of it, to pin down that reaching a limit is enough.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import {
  AdTuningComponentSchema,
  type ForcedPresentationStateSchema,
  RequirementType,
} from "../../schema/generated/game_pb";
import { timestampFromMs } from "../../schema/timestamp";
import { gameState } from "../../simulation/gameState";
import { NOW, startTestGame } from "../../simulation/handlers/testGame";
import { checkFrequency, recordSeen, resolveAdTuning } from "./frequency";

const now = new Date(NOW);
const ago = (seconds: number) => timestampFromMs(NOW - seconds * 1000);
const always = [{ requirementType: RequirementType.TrueRequirement }];
const never = [{ requirementType: RequirementType.Unachieveable }];
const hourly = { isForced: true, secondsBetweenForce: 3600 };
/**
 * Growth begins with the second refusal in a row. A streak of 3 gives 3 - 2 + 1 = 2 doublings, so
 * 600 seconds become 2400; a streak of 10 gives 9, and 307200 is cut to 86400.
 */
const growing = {
  ...hourly,
  secondsBetweenForce: 600,
  incSecondsBetweenForce: true,
  minRejectStreakForInc: 2,
};

/**
 * Without a state the player has no entry for the prompt, and checkFrequency has to create it.
 */
type Case = [
  reason: string,
  tuning: MessageInitShape<typeof AdTuningComponentSchema>,
  state?: MessageInitShape<typeof ForcedPresentationStateSchema>,
];

/**
 * Some cases turn on empty requirements. A tuning option without any is skipped, so 60 applies and
 * not 1, and it also overrides the doubling for a streak of 3. An altSeconds entry without any
 * does apply, and its unset interval counts as 0 seconds. In the last case the session is exactly
 * 60 seconds old, so it is renewed and its count of 2 no longer meets the cap.
 */
const allowed: Case[] = [
  ["first_showing", hourly],
  ["not_forced", { minSecondsSinceAppStart: 10 }],
  ["time_elapsed (3600s >= 3600s)", hourly, { lastForcedInterstitial: ago(3600) }],
  [
    "levels_elapsed (3 >= 3)",
    { ...hourly, minLevelsBetweenForce: 3 },
    { lastForcedInterstitial: ago(1), levelsSinceLastForcedInterstitial: 3 },
  ],
  [
    "turns_elapsed (5 >= 5)",
    { ...hourly, minTurnsBetweenForce: 5 },
    { lastForcedInterstitial: ago(1), turnsSinceLastForcedInterstitial: 5 },
  ],
  [
    "time_elapsed (60s >= 60s)",
    {
      ...growing,
      tuningOptions: [{ secondsBetweenForce: 1 }, { requirements: always, secondsBetweenForce: 60 }],
    },
    { lastForcedInterstitial: ago(60), rejectStreak: 3 },
  ],
  ["time_elapsed (1s >= 0s)", { ...hourly, altSeconds: [{}] }, { lastForcedInterstitial: ago(1) }],
  [
    "first_showing",
    { ...hourly, maxIttsPerSession: 2, resetSessionLastTurnSeconds: 60 },
    { sessionIttCount: 2, sessionLastTurnAt: ago(60) },
  ],
];

/**
 * The case with the huge number was never shown but needs time and turns together, and has 0 turns
 * of 1. In the altSeconds case with ignoreTurns, the first entry's requirements fail; the second
 * asks for 30 seconds after 8 turns, and its 9 turns since the last showing count as 0. In the
 * last case the turns were played the day before, so resetTurns discards them and the interval
 * stays at 10 instead of 3.
 */
const refused: Case[] = [
  ["app_start_cooldown (10s < 30s)", { minSecondsSinceAppStart: 30 }],
  ["too_recent (3599s < 3600s)", hourly, { lastForcedInterstitial: ago(3599) }],
  ["too_recent (600s < 2400s)", growing, { lastForcedInterstitial: ago(600), rejectStreak: 3 }],
  ["too_recent (600s < 86400s)", growing, { lastForcedInterstitial: ago(600), rejectStreak: 10 }],
  [
    "too_recent (9007199254740991s < 3600s)",
    { ...hourly, turnsAndTimeRequirement: always[0], minTurnsBetweenForce: 1 },
  ],
  [
    "session_itt_cap (2 >= 2)",
    { maxIttsPerSession: 2, resetSessionLastTurnSeconds: 60 },
    { sessionIttCount: 2, sessionLastTurnAt: ago(59) },
  ],
  [
    "too_recent (20s < 30s)",
    {
      ...hourly,
      minTurnsBetweenForce: 5,
      altSeconds: [
        { requirements: never },
        {
          secondsBetweenForce: 10,
          afterTurnsNumber: 8,
          afterTurnsSecondsBetweenForce: 30,
          ignoreTurns: true,
        },
      ],
    },
    { lastForcedInterstitial: ago(20), turnsSinceLastForcedInterstitial: 9, turnsCounter: 8 },
  ],
  [
    "too_recent (5s < 10s)",
    {
      ...hourly,
      altSeconds: [
        { secondsBetweenForce: 10, afterTurnsNumber: 8, afterTurnsSecondsBetweenForce: 3, resetTurns: true },
      ],
    },
    { lastForcedInterstitial: ago(5), turnsCounter: 8, turnsLastIncremented: ago(86_400) },
  ],
];

test.each<[boolean, ...Case]>([
  ...allowed.map((each): [boolean, ...Case] => [true, ...each]),
  ...refused.map((each): [boolean, ...Case] => [false, ...each]),
])("allowed is %s: %s", (allowed, reason, tuning, state) => {
  const { player } = startTestGame({ player: { forcedPresentations: state ? { 9: state } : {} } });
  // The app has been running for 10 seconds: just enough for a minimum of 10, too short for one of
  // 30.
  gameState.sessionStartedAt = NOW - 10_000;
  const decision = checkFrequency(9, create(AdTuningComponentSchema, tuning), player, now);
  expect(decision).toEqual({ allowed, reason });
});

test("a showing starts all counts anew", () => {
  const { player } = startTestGame({
    player: {
      forcedPresentations: {
        9: { levelsSinceLastForcedInterstitial: 1, turnsSinceLastForcedInterstitial: 2, turnsCounter: 3 },
      },
    },
  });
  recordSeen(9, player, now);
  // The second showing proves that sessionIttCount adds up to 2, while the counts since the last
  // showing stay at 0.
  recordSeen(9, player, now);
  expect(player.proto.forcedPresentations[9]).toMatchObject({
    lastForcedInterstitial: ago(0),
    levelsSinceLastForcedInterstitial: 0,
    turnsSinceLastForcedInterstitial: 0,
    sessionIttCount: 2,
  });
});

test("an experiment's rules are for those who meet its requirements", () => {
  const { player } = startTestGame();
  // Each list of requirements becomes one experiment, whose interval is its position counted from
  // 1. The returned number thus tells which experiment was chosen.
  const rulesWith = (...requirements: Partial<(typeof always)[0]>[][]) =>
    resolveAdTuning(
      create(AdTuningComponentSchema, {
        experimentalTuning: requirements.map((list, index) => ({
          requirements: list,
          secondsBetweenForce: index + 1,
        })),
      }),
      player,
      now,
    ).secondsBetweenForce;
  // The empty list is passed over and the second fails, so the third gives 3. Without a match the
  // tuning itself applies, whose unset interval reads 0.
  expect([rulesWith([], never, always), rulesWith([], never)]).toEqual([3, 0]);
});
