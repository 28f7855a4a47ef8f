/*
 * Shows the player's matches in sections by status, with suggested opponents between the player's
 * own turns and those they wait for. The entries are computed from signals, so the list follows
 * the match data without being told. Playing, a rematch and a suggestion all end in the same
 * callback with an opponent and a match id. Leaving a match and deleting the completed ones first
 * go through a confirmation, and failures of these requests and of a refresh go to a shared
 * handler.
 */
import { useComputed, useSignal } from "@preact/signals";
import type { ComponentChildren } from "preact";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { ConfirmDialog } from "../../ui/Dialog";
import styles from "./MatchList.module.css";
import { complainOf, giveUp, listMatches, type MatchListEntry } from "./matchEntries";
import { OpponentRow } from "./OpponentRow";
import { PullToRefresh } from "./PullToRefresh";
import { SuggestedMatchCard } from "./SuggestedMatchCard";
import { findRematch, type MatchToPlay } from "./startMatch";

const text = (key: string) => Loc.get("PlatformGame", key);

/** The player's matches, and opponents whom they may challenge. */
export function MatchList({ onPlay }: { onPlay(match: MatchToPlay): void }) {
  const matches = useComputed(listMatches).value;
  // The match that the leave dialog is about. It is not cleared when the dialog closes; the next
  // press on a leave button replaces it.
  const leaving = useSignal<MatchListEntry | null>(null);
  const askingToLeave = useSignal(false);
  const askingToDelete = useSignal(false);

  const having = (status: MatchListEntry["status"]) => matches.filter((match) => match.status === status);
  const [mine, theirs, completed] = [having("your_turn"), having("waiting"), having("completed")];
  // Completed matches don't count here, so somebody whose match is over can be suggested again.
  const open = [...mine, ...theirs];
  const opponentIds = open.map(({ opponent }) => opponent.playerId);
  const suggestions = services.suggestedMatches.getSuggestedMatches(open.length, opponentIds);

  const leaveButton = (match: MatchListEntry) => (
    <Button
      look="link"
      class={styles.leave}
      onClick={() => {
        // The match is set before the dialog opens, since the dialog's texts and its confirm
        // action both read it. One dialog thus serves all rows.
        leaving.value = match;
        askingToLeave.value = true;
      }}
    >
      {match.isCancellable ? Loc.get("App", "buttontext_cancel") : text("buttontext_concede")}
    </Button>
  );
  // Takes the finished match's opponent and id to ask for a new one. When nothing comes back the
  // player stays in the list.
  const playAgain = async ({ opponent, id }: MatchListEntry) => {
    const rematch = await findRematch("HomePage", opponent, id);
    if (rematch) onPlay(rematch);
  };
  // For a cancellable match "title" becomes "cancel_game_title", otherwise "concede_game_title".
  // Before any match is chosen the concede texts are used, while the dialog is still closed.
  const leavingText = (part: string) =>
    text(`${leaving.value?.isCancellable ? "cancel" : "concede"}_game_${part}`);

  return (
    <>
      <PullToRefresh onRefresh={() => services.match.refreshMatches().catch(complainOf("refreshMatches"))}>
        <Section title={text("your_turn_header")}>
          {mine.map((match) => (
            <OpponentRow key={match.id} opponent={match.opponent} note={match.description}>
              {leaveButton(match)}
              <Button
                look="primary"
                size="small"
                onClick={() => onPlay({ opponent: match.opponent, matchId: match.id })}
              >
                {Loc.get("App", "buttontext_play")}
              </Button>
            </OpponentRow>
          ))}
        </Section>
        <Section title={text("suggested_matches_header")}>
          {suggestions.map((suggestion) => (
            <SuggestedMatchCard key={suggestion.botId} match={suggestion} onMatchStarted={onPlay} />
          ))}
        </Section>
        <Section title={text("waiting_header")}>
          {theirs.map((match) => (
            <OpponentRow key={match.id} opponent={match.opponent} note={match.description}>
              {leaveButton(match)}
            </OpponentRow>
          ))}
        </Section>
        <Section
          title={text("completed_header")}
          action={
            <Button look="outlined" class={styles.deleteAll} onClick={() => (askingToDelete.value = true)}>
              {text("delete_all")}
            </Button>
          }
        >
          {completed.map((match) => (
            <OpponentRow key={match.id} opponent={match.opponent} note={match.description} muted>
              <Button size="small" onClick={() => playAgain(match)}>
                {text("rematch")}
              </Button>
            </OpponentRow>
          ))}
        </Section>
      </PullToRefresh>
      <ConfirmDialog
        open={askingToLeave}
        title={leavingText("title")}
        body={leavingText("body")}
        confirmLabel={leavingText("confirm")}
        cancelLabel={text("keep_playing")}
        onConfirm={() => giveUp(leaving.value!).catch(complainOf("concedeMatch"))}
      />
      <ConfirmDialog
        open={askingToDelete}
        title={text("delete_all_matches_title")}
        body={text("delete_all_matches_body")}
        confirmLabel={text("delete_all")}
        cancelLabel={text("keep")}
        onConfirm={() => services.match.clearRecentMatches().catch(complainOf("clearRecentMatches"))}
      />
    </>
  );
}

interface SectionProps {
  title: string;
  action?: ComponentChildren;
  /**
   * An array, because the section looks at its length. A single mapped expression between the tags
   * arrives as just that array, so no second child may be put beside it.
   */
  children: ComponentChildren[];
}

/**
 * An empty section disappears together with its heading and action, so "delete all" is offered
 * only while there are completed matches.
 */
const Section = ({ title, action, children }: SectionProps) =>
  children.length > 0 && (
    <section class={styles.section}>
      <header>
        <h2>{title}</h2>
        {action}
      </header>
      <ul>{children}</ul>
    </section>
  );
