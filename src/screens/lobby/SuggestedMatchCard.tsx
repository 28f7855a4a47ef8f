/*
 * Draws one suggested bot match as a lobby row with a play button. The press runs `play` under
 * `useBusy` and goes through `askForMatch`, which limits the wait and turns failures into null.
 * Only an answer that carries a new match takes the suggestion off the list and hands the match to
 * `onMatchStarted`.
 */
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import type { SuggestedMatch } from "../../live/matches/suggestedMatchesManager";
import { findOpponent } from "../../match/opponentInfo";
import { Button } from "../../ui/Button";
import { useBusy } from "../../ui/useBusy";
import { opponentOf } from "./matchEntries";
import { OpponentRow } from "./OpponentRow";
import styles from "./SuggestedMatchCard.module.css";
import { askForMatch, type MatchToPlay } from "./startMatch";

interface SuggestedMatchCardProps {
  match: SuggestedMatch;
  onMatchStarted(match: MatchToPlay): void;
}

const looks = [
  { background: "#fff3e0", accent: "#ff9800" },
  { background: "#e8f5e9", accent: "#4caf50" },
  { background: "#e3f2fd", accent: "#2196f3" },
  { background: "#fce4ec", accent: "#e91e63" },
];

/**
 * A stat that has no entry here is shown by its raw key instead of a text.
 */
const statTexts: Record<string, string> = {
  SuggestedMatchStat_WinRate: "suggested_stat_win_rate",
  SuggestedMatchStat_HighestWinStreak: "suggested_stat_highest_win_streak",
  SuggestedMatchStat_BingoRate: "suggested_stat_bingo_rate",
};

export function SuggestedMatchCard({ match, onMatchStarted }: SuggestedMatchCardProps) {
  const { botId, stat, statSheet, backgroundId, profile } = match;
  // `backgroundId` counts from 1: 2 takes `looks[1]`, the green pair. An id outside 1 to 4, such
  // as 0 or 5, falls back to the first pair.
  const { background, accent } = looks[backgroundId - 1] ?? looks[0]!;
  const opponent = opponentOf(profile, botId);
  const creation = useBusy();

  const play = async () => {
    const answer = await askForMatch("[SuggestedMatchCard] createCustomMatch", () =>
      services.match.createCustomMatch({
        opponentPlayerId: botId,
        isBotMatch: true,
        source: "suggested_lobby",
      }),
    );
    // A successful answer may still lack a match. The suggestion then stays, so the player can try
    // again.
    if (!answer?.newMatch) return;
    services.suggestedMatches.removeSuggestedMatch(botId);
    const matchId = answer.newMatch.uniqueId;
    // The profile in the answer goes first; the opponent drawn on the card stands in when the
    // answer has none.
    onMatchStarted({ opponent: findOpponent(answer.matchProfiles) ?? opponent, matchId });
  };
  return (
    <OpponentRow
      opponent={{ ...opponent, color: accent }}
      note={
        <span class={styles.stat} style={{ "--accent": accent }}>
          {statTexts[stat] ? Loc.get(statSheet, statTexts[stat]) : stat}
        </span>
      }
      style={{ background: `linear-gradient(90deg, ${accent} 4px, ${background} 4px)` }}
    >
      <Button
        look="primary"
        size="small"
        haptic="medium"
        disabled={creation.busy}
        onClick={() => creation.run(play)}
      >
        {Loc.get("App", "buttontext_play")}
      </Button>
    </OpponentRow>
  );
}
