import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import { isProvided, services, whenInitialized } from "../../core/services";
import { shuffled } from "../../core/shuffled";
import { SuggestedMatchStat } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { isFeatureOpen } from "../../simulation/featureGate";
import type { PlayerProfile } from "../social/playerProfile";

declare module "../../core/services" {
  interface Services {
    suggestedMatches: SuggestedMatchesManager;
  }
}

/** A bot that the player may challenge with one tap. */
export interface SuggestedMatch {
  botId: number;
  /** In what they are said to be like the player, and the sheet of the text that says so. */
  stat: string;
  statSheet: string;
  /** From 1 to 4. */
  backgroundId: number;
  profile: PlayerProfile | null;
}

const ACTIVE_GAMES = 3;
const BACKGROUNDS = [1, 2, 3, 4];

/** Fills up the lobby of a player who has few matches running. */
export class SuggestedMatchesManager {
  private readonly suggestions = signal<SuggestedMatch[]>([]);
  private activeGames = ACTIVE_GAMES;
  private started = false;

  get initialized(): boolean {
    return this.started;
  }

  /** How many there are is content, which may still be on its way: the choice is then made once the game has started. */
  async init(botIds: number[]): Promise<void> {
    if (isProvided("content") && services.content.loaded) await this.choose(botIds);
    else whenInitialized.then(() => this.choose(botIds));
  }

  isFeatureUnlocked(): boolean {
    return isFeatureOpen(KnownETs.FeatureSuggestedMatches, "checkUnlock");
  }

  /** As many as fit beside the matches that are running, and nobody whom the player meets there already. */
  getSuggestedMatches(activeGameCount: number, opponentIds: readonly number[] = []): SuggestedMatch[] {
    const suggestions = this.suggestions.value.filter(({ botId }) => !opponentIds.includes(botId));
    return this.isFeatureUnlocked()
      ? suggestions.slice(0, Math.max(0, this.activeGames - activeGameCount))
      : [];
  }

  removeSuggestedMatch(botId: number): void {
    this.suggestions.value = this.suggestions.value.filter((suggestion) => suggestion.botId !== botId);
  }

  private async choose(botIds: number[]): Promise<void> {
    const template = services.content.getTemplateById(KnownETs.FeatureSuggestedMatches);
    if (!template) return giveUp("template e_feature_suggested_matches not found");
    const tuning = template.components.suggestedMatches;
    if (!tuning) return giveUp("SuggestedMatchesComponent not found on template");
    if (tuning.stats.length === 0) return giveUp("no stats configured");
    this.activeGames = tuning.numActiveGames || ACTIVE_GAMES;
    if (botIds.length < this.activeGames) {
      return giveUp(`not enough bots (${botIds.length} < ${this.activeGames})`);
    }

    const bots = shuffled(botIds).slice(0, this.activeGames);
    const stats = shuffled(tuning.stats);
    const backgrounds = shuffled(BACKGROUNDS);
    const profiles = await services.social.resolveProfiles(bots);
    this.suggestions.value = bots.map((botId, index) => ({
      botId,
      ...nameStat(stats[index % stats.length]!),
      backgroundId: backgrounds[index % backgrounds.length]!,
      profile: profiles.get(botId) ?? null,
    }));
    this.started = true;
    Log.Info(`[SuggestedMatches] initialized with ${bots.length} suggestions`);
  }
}

const giveUp = (reason: string) => Log.Warn(`[SuggestedMatches] ${reason}`);

const nameStat = (stat: SuggestedMatchStat) => ({
  stat: SuggestedMatchStat[stat] ?? `SuggestedMatchStat_${stat}`,
  statSheet: stat === SuggestedMatchStat.SuggestedMatchStat_BingoRate ? "Game" : "PlatformGame",
});
