import { Log } from "../../core/log";
import { services } from "../../core/services";
import { contentText, Loc } from "../../core/texts/loc";
import type { DuelJourneyLocalComponent } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import type { LevelOption } from "./journeyConfiguration";
import { SeededRandom } from "./seededRandom";

const AVATARS = 30;

export type BossCharacter = DuelJourneyLocalComponent["bossCharacters"][number];

/** One match of a journey. */
export interface JourneyLevel {
  /** 0 when the journey doesn't say how strong the opponent is. */
  botDifficultyEtid: number;
  opponentName: string;
  /** A number of the game's own pictures. */
  opponentAvatar: number;
  /** In the player's language; may be empty. */
  readonly difficultyName: string;
  /** Only for the boss. */
  bossIconId?: string;
}

/**
 * The matches of a journey, the boss last. Nothing of it is stored: every start draws the same ladder again from the
 * event's id, so what is drawn, and in which order, must not change.
 */
export function generateLadder(
  eventId: number,
  options: readonly LevelOption[],
  tuning: DuelJourneyLocalComponent,
  boss: BossCharacter | null,
): JourneyLevel[] | null {
  const random = new SeededRandom(eventId);
  const option = pickLevelConfig(options, random);
  if (!option) return null;
  return Array.from({ length: option.numLevels }, (_, index) => {
    const level = index + 1;
    const botDifficultyEtid = pickBotDifficulty(level, option);
    return {
      ...(level === option.numLevels ? bossOpponent(boss, tuning) : drawOpponent(level, tuning, random)),
      botDifficultyEtid,
      get difficultyName() {
        return resolveDifficultyName(botDifficultyEtid);
      },
    };
  });
}

/** The chances are percent; what they leave of a hundred is the first one's. */
export function pickLevelConfig(
  options: readonly LevelOption[],
  random: SeededRandom,
): LevelOption | undefined {
  let left = random.next(1, 101);
  for (const option of options) {
    left -= option.pickChance;
    if (left <= 0) return option;
  }
  return options[0];
}

function drawOpponent(level: number, { botNames }: DuelJourneyLocalComponent, random: SeededRandom) {
  const opponentAvatar = random.next(1, AVATARS + 1);
  const opponentName = botNames.length > 0 ? botNames[random.next(0, botNames.length)]! : `Opponent ${level}`;
  return { opponentName, opponentAvatar };
}

function bossOpponent(boss: BossCharacter | null, { bossCharacters }: DuelJourneyLocalComponent) {
  const place = boss ? Math.max(0, bossCharacters.indexOf(boss)) : 0;
  return {
    opponentName: boss?.name ?? "Boss",
    opponentAvatar: (place % AVATARS) + 1,
    bossIconId: boss?.botIcon ?? "",
  };
}

function pickBotDifficulty(level: number, { numLevels, botDifficulties }: LevelOption): number {
  if (level === numLevels) return KnownETs.BotDifficultyDjVeryHard;
  for (const { minLevel, maxLevel, botDifficulty } of botDifficulties) {
    if (level < minLevel || (maxLevel > 0 && level > maxLevel)) continue;
    const id = services.content.resolveEntityId(botDifficulty);
    if (id !== undefined) return id;
    Log.Warn(`[DuelJourneyConfiguration] unknown BotDifficultyEtid: ${botDifficulty}`);
  }
  return 0;
}

/** As they stand in the names of templates, "hard" also in "very_hard". */
const difficulties = ["very_hard", "hard", "medium", "easy"];

function resolveDifficultyName(etid: number): string {
  const template = services.content.getTemplateById(etid);
  if (!template) return "";
  const named = contentText(template.components.botDifficulty?.name);
  if (named) return named;
  const difficulty = difficulties.find((part) => template.entityTemplateId.includes(part));
  return difficulty ? Loc.get("Events", `bot_difficulty_${difficulty}`) : "";
}
