import { services } from "../../src/core/services";
import { KnownETs } from "../../src/schema/knownTemplates";
import { gameState } from "../../src/simulation/gameState";
import { createPlayer, DAY, MINUTE, pass, startGame } from "./game";
import { claimEverything, readToasts, settleIn, upgradeDice, watchVideo } from "./habits";
import { playFirstMatch, playMatch } from "./match";

/** Where we look at a player: after that many matches. */
export const moments = {
  start: 0,
  "first match with a bot": 2,
  "first hour": 13,
  "first week": 64,
  "first month": 202,
  "three months": 562,
  "half a year": 1114,
};

export type Moment = keyof typeof moments;

const MATCH_LASTS = 4.5 * MINUTE;

/** They play most on their first day, a lot in their first week, and less from then on. */
const matchesOnDay = (day: number) => (day === 0 ? 16 : day < 7 ? 8 : 6);

function ageAfter(matches: number): number {
  let day = 0;
  while (matches > matchesOnDay(day)) matches -= matchesOnDay(day++);
  return day * DAY + matches * MATCH_LASTS;
}

export interface Look {
  moment: Moment;
  holdings: ReturnType<typeof takeStock>;
  /** The most toasts that one match has brought. */
  toasts: number;
}

interface Life {
  /** When they reach the last moment. */
  end?: Date;
  /** So many matches before it they stop claiming their rewards. */
  unclaimed?: number;
}

/** Plays a new player up to a moment, and shows them at each one on the way. */
export async function* live(
  seed: number,
  until: Moment,
  { end = new Date(2026, 0, 5, 19), unclaimed = 0 }: Life = {},
): AsyncGenerator<Look> {
  const last = moments[until];
  await createPlayer(seed, end.getTime() - ageAfter(last));
  for await (const { matches, toasts } of play(matchesOnDay, last - unclaimed)) {
    for (const [moment, after] of Object.entries(moments)) {
      if (after === matches) yield { moment: moment as Moment, holdings: takeStock(), toasts };
    }
    if (matches === last) return;
  }
}

/** Plays the newly created player from day to day. Shows how far they are before their first match and after each. */
export async function* play(matchesOnDay: (day: number) => number, lastClaim = Number.POSITIVE_INFINITY) {
  let matches = 0;
  let toasts = 0;
  for (let day = 0; ; day++) {
    await startGame();
    if (day > 0) await claimEverything();
    else {
      await settleIn();
      yield { day, matches, toasts };
    }
    for (let match = 0; match < matchesOnDay(day); match++) {
      await (matches === 0 ? playFirstMatch() : playMatch());
      pass(MATCH_LASTS);
      matches++;
      toasts = Math.max(toasts, readToasts());
      if (match === 0) await watchVideo();
      // Before their second match nobody shows them where.
      if (matches > 1 && matches <= lastClaim) await claimEverything();
      await upgradeDice();
      readToasts();
      yield { day, matches, toasts };
    }
    pass(DAY - matchesOnDay(day) * MATCH_LASTS);
  }
}

function takeStock() {
  const { player } = gameState;
  return {
    matches: player.playerStats.gamesPlayed,
    level: services.levels.getPlayerLevel(),
    gems: player.getWalletBalance(KnownETs.PremiumCurrency),
    dice: Object.keys(player.cosmeticsState?.tileStates ?? {}).length,
    "collection level": player.getWalletBalance(KnownETs.CollectionLevel),
    "sets of dice": 1 + player.getCounter("collection_set_unlocked"),
    coins: player.getWalletBalance(KnownETs.TileUpgrade),
    "re-rolls": player.getWalletBalance(KnownETs.Swap),
    victories: player.playerStats.gamesWon,
  };
}

/** What the player in the middle has at each moment, of so many players. */
export async function medians(players: number, until: Moment) {
  const seen = new Map<Moment, Look["holdings"][]>();
  for (let seed = 1; seed <= players; seed++) {
    for await (const { moment, holdings } of live(seed, until)) {
      seen.set(moment, [...(seen.get(moment) ?? []), holdings]);
    }
  }
  const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!;
  const ofAll = (all: Look["holdings"][]) =>
    Object.fromEntries(
      (Object.keys(all[0]!) as (keyof Look["holdings"])[]).map((name) => [
        name,
        middle(all.map((holdings) => holdings[name])),
      ]),
    );
  return Object.fromEntries([...seen].map(([moment, all]) => [moment, ofAll(all)]));
}
