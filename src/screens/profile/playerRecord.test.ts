/*
 * Checks the figures that `readRecord` derives from the raw counters, and the rules by which
 * `listBossBadges` grants badges.
 */
import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { DuelJourneyLocalComponentSchema, PlayerSchema } from "../../schema/generated/game_pb";
import { Player } from "../../simulation/player";
import { listBossBadges, readRecord } from "./playerRecord";

// Without games the shares must be 0 rather than the result of a division by zero. With ten games,
// six won and three lost, one is tied, so (6 + 1) / 10 gives 70% not lost.
test.each([
  [{}, { tied: 0, wonShare: 0, notLostShare: 0 }],
  [
    { gamesPlayed: 10, gamesWon: 6, gamesLost: 3 },
    { tied: 1, wonShare: 60, notLostShare: 70 },
  ],
])("the shares of %o", (playerStats, shares) => {
  expect(readRecord(new Player(create(PlayerSchema, { playerStats })))).toMatchObject(shares);
});

test("a boss has a badge for each mode in which the player beat them", () => {
  const { bossCharacters } = create(DuelJourneyLocalComponentSchema, {
    bossCharacters: ["sal", "hook", "kraken"].map((id) => ({ id, name: id.toUpperCase() })),
  });
  // Hook's four victories in hard mode give no badge, as the normal mode must be won first. Kraken
  // has no entry at all and counts as 0. No `botIcon` is set, so the names serve as icons.
  const badges = listBossBadges(bossCharacters, { sal: 2, sal_hard: 1, hook: 0, hook_hard: 4 });
  expect(badges.map(({ id, icon, count, hardMode }) => [id, icon, count, hardMode])).toEqual([
    ["sal", "SAL", 2, false],
    ["sal_hard", "SAL", 1, true],
    ["hook", "HOOK", 0, false],
    ["kraken", "KRAKEN", 0, false],
  ]);
});
