import type { MatchTuningComponent } from "../../schema/generated/game_pb";

const BOARD_SIZE = 6;
const SHIP_SIZES: readonly number[] = [1, 2, 3, 4];

export interface MatchConfig {
  boardSize: number;
  /** Ascending. */
  shipSizes: readonly number[];
  freeRerollsPerTurn: number;
  shotsPerTurn: number;
  /** A turn goes on for as long as its shots are impacts. */
  chainShotsOnHit: boolean;
}

type ShotMode = Pick<MatchConfig, "shotsPerTurn" | "chainShotsOnHit">;

const ONE_SHOT: ShotMode = { shotsPerTurn: 1, chainShotsOnHit: false };

/** By variant of the experiment on shots per turn. */
const SHOT_MODES: Record<number, ShotMode> = {
  1: { shotsPerTurn: 2, chainShotsOnHit: false },
  2: { shotsPerTurn: 1, chainShotsOnHit: true },
};

export function getMatchConfig(tuning?: MatchTuningComponent, shotsPerTurnVariant = 0): MatchConfig {
  const sizes = tuning?.ships.map((ship) => ship.size) ?? [];
  return {
    boardSize: tuning?.boardSize || BOARD_SIZE,
    shipSizes: sizes.length > 0 ? sizes.sort((a, b) => a - b) : SHIP_SIZES,
    freeRerollsPerTurn: tuning?.freeRerollsPerTurn ?? 0,
    ...(SHOT_MODES[shotsPerTurnVariant] ?? ONE_SHOT),
  };
}

/** Whether a turn is over after its latest shot. */
export function isTurnOver(config: ShotMode, latest: { outcome: string }, shotsFired: number): boolean {
  return config.chainShotsOnHit ? latest.outcome !== "impact" : shotsFired >= config.shotsPerTurn;
}
