/*
 * Keeps a player's progress on each ladder of levels in step with the experience they get. `init`
 * loads the ladders and must run before experience counts; it also raises stored states that
 * already have enough. `onResourceAdded` then adds to each ladder that uses the resource, and both
 * paths end in `levelUp`, which moves the index and gathers the rewards in `unseenGrants`. Paying
 * those out and moving `seenLevelIndex` isn't done here.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import {
  GrantType,
  type LevelComponent,
  type LevelState,
  LevelStateSchema,
} from "../../schema/generated/game_pb";
import { gameState } from "../gameState";
import { sumByResource } from "../grantRecord";
import { markPlayerChanged } from "../playerChanges";

declare module "../../core/services" {
  interface Services {
    levels: LevelManager;
  }
}

/**
 * Turns experience into levels. Each ladder of levels has its own state; the first ladder is the player's level. What
 * a level pays waits in its state until the player has seen that they reached it.
 */
export class LevelManager {
  private readonly ladders = new Map<number, LevelComponent>();
  isInit = false;

  async init(): Promise<void> {
    // Lets `init` run again without keeping ladders that are gone from the templates.
    this.ladders.clear();
    for (const { entityTemplateId: name, components, proto } of services.content.getTemplatesByTag(
      "LevelConfig",
    )) {
      const ladder = components.levelConfig;
      if (!ladder) {
        Log.Warn(`[LevelManager] template ${name} tagged LevelConfig but has no LevelComponent`);
        continue;
      }
      const id = proto.entityTemplateId;
      this.ladders.set(id, ladder);
      Log.Info(
        `[LevelManager] loaded config ${id}, xpCurrency=${ladder.xpCurrencyId}, ${ladder.levels.length} thresholds`,
      );
      // Levels may have become cheaper since the player was here.
      const state = this.getState(id);
      // A player without a state on this ladder gets none here; it is created with the first
      // experience.
      if (state) levelUp(state, ladder);
    }
    this.isInit = true;
    Log.Info(`[LevelManager] init — ${this.ladders.size} level config(s) loaded`);
  }

  get defaultConfigEtid(): number | undefined {
    // A map keeps the order of insertion, so this is the first ladder that `init` loaded. Before
    // that it is undefined, and the getters answer with 0, level 1 or false.
    return [...this.ladders.keys()][0];
  }

  /** Counts from 0, and the player's level from 1. */
  getLevelIndex(configId = this.defaultConfigEtid): number {
    return this.getState(configId)?.levelIndex ?? 0;
  }

  getPlayerLevel(configId?: number): number {
    return this.getLevelIndex(configId) + 1;
  }

  getXpInLevel(configId = this.defaultConfigEtid): number {
    return this.getState(configId)?.xpInLevel ?? 0;
  }

  /** 0 on the highest level. */
  getNextLevelThreshold(configId = this.defaultConfigEtid): number {
    const ladder = configId === undefined ? undefined : this.ladders.get(configId);
    // The entry after the current one holds the price of the next level. It is the whole price,
    // not what is still lacking.
    return ladder?.levels[this.getLevelIndex(configId) + 1]?.threshold ?? 0;
  }

  hasUnseenLevelUp(configId = this.defaultConfigEtid): boolean {
    const state = this.getState(configId);
    return state !== undefined && state.seenLevelIndex < state.levelIndex;
  }

  /** The player got `amount` more of a resource. */
  onResourceAdded(resourceId: number, amount: number): void {
    const { levelState } = gameState.player.proto;
    for (const [id, ladder] of this.ladders) {
      // Several ladders may use the same resource, and each gets the full amount.
      if (ladder.xpCurrencyId !== resourceId) continue;
      // Has to come before the addition: a new state starts at index 0 with no experience.
      levelState[id] ??= create(LevelStateSchema);
      levelState[id].xpInLevel += amount;
      levelUp(levelState[id], ladder);
      markPlayerChanged();
    }
  }

  private getState(configId: number | undefined): LevelState | undefined {
    return configId === undefined ? undefined : gameState.player.proto.levelState[configId];
  }
}

function levelUp(state: LevelState, { levels }: LevelComponent): void {
  const before = state.levelIndex;
  // One gain can pass several levels. With prices of 100 and 150, an amount of 270 leaves 170
  // after the first and 20 after the second. Past the last entry `next` is undefined, so
  // experience piles up without being spent.
  for (let next = levels[before + 1]; next && state.xpInLevel >= next.threshold; ) {
    state.xpInLevel -= next.threshold;
    state.levelIndex++;
    state.unseenGrants.push(...next.rewards);
    next = levels[state.levelIndex + 1];
  }
  if (state.levelIndex === before) return;
  // The list also holds rewards of earlier levels not yet seen, so 50 and 30 coins become one
  // grant of 80 even when they came at different times. Resources move to the front, and the
  // others keep their order.
  state.unseenGrants = [
    ...sumByResource(state.unseenGrants),
    ...state.unseenGrants.filter(({ grantType }) => grantType !== GrantType.ResourceGrant),
  ];
  Log.Info(`[LevelManager] level up! now at level ${state.levelIndex + 1}`);
}
