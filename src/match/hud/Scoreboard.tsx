/*
 * Shows the two players side by side, each with a fleet whose sunk ships are crossed out.
 * `followSunkShips` is given the session and one signal with a set for each side, and the fleets
 * render from that signal. Ships are known by their size alone throughout, from the sets down to
 * the single ship.
 */
import { useSignal } from "@preact/signals";
import { useContext, useEffect } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { Avatar } from "../../ui/Avatar";
import { cannedAvatarPath, resolveAvatarUrl } from "../../ui/avatarUrl";
import { useHighlight } from "../../ui/FtueHighlightable";
import { OUTCOME_TEXTS } from "../outcomeTexts";
import { GamePageContext } from "../page/matchSession";
import styles from "./Scoreboard.module.css";
import { followSunkShips, type SunkShips } from "./sunkShips";

const text = (key: string) => Loc.get("Game", key);

/** Who plays, whose ships are still afloat, and which of the two boards is shown. */
export function Scoreboard() {
  const match = useContext(GamePageContext);
  const { opponent, playerAvatar, told } = match;
  const { avatarUrl, customAvatarUrl, avatar } = opponent;
  // The sets hold sizes of ships, not places in the list. Both begin empty, so every ship counts
  // as afloat until the effect below has run.
  const sunk = useSignal<SunkShips>({ own: new Set(), enemy: new Set() });
  const ref = useHighlight<HTMLElement>("GameBoard");
  useEffect(() => followSunkShips(match, sunk), []);

  const { board } = told.activeBoardChanged.value;
  // Both labels are in the page at all times, and only the style tells which board is shown.
  const label = (key: string, isShown: boolean) => (
    <span class={`${styles.label} ${isShown ? styles.shown : ""}`}>{text(key)}</span>
  );
  return (
    <section ref={ref} class={styles.scoreboard} data-toast-room>
      <div class={styles.side}>
        <Avatar src={cannedAvatarPath(playerAvatar)} size={48} color="var(--foam)" />
        <Name>{text("you")}</Name>
        <Fleet sizes={match.config.shipSizes} sunk={sunk.value.own} />
        {label("your_fleet", board === "player")}
      </div>
      <em>{text("vs")}</em>
      <div class={`${styles.side} ${styles.enemy}`}>
        <Avatar src={resolveAvatarUrl(avatarUrl, customAvatarUrl, avatar || 2)} size={48} color="#c01439" />
        <Name>{opponent.name}</Name>
        <Fleet sizes={match.config.shipSizes} sunk={sunk.value.enemy} />
        {label("enemy_fleet", board === "opponent")}
      </div>
    </section>
  );
}

/**
 * The styles get the length of the name as a bare number, "Anna" giving 4, since CSS can't count
 * letters itself.
 */
const Name = ({ children }: { children: string }) => (
  <b style={{ "--letters": children.length }}>{children}</b>
);

interface FleetProps {
  sizes: readonly number[];
  sunk: ReadonlySet<number>;
}

/**
 * No two ships in a fleet may have the same size: it is the key here, and one sunk ship would
 * cross out its twin too.
 */
const Fleet = ({ sizes, sunk }: FleetProps) => (
  <div class={styles.fleet}>
    {sizes.map((size) => (
      <Ship key={size} size={size} isSunk={sunk.has(size)} />
    ))}
  </div>
);

/**
 * The squares are grouped as one image with one label, so screen readers don't go through the
 * crosses. A sunk ship of size 2 reads "Ship size 2: Ship Sunk!".
 */
function Ship({ size, isSunk }: { size: number; isSunk: boolean }) {
  const name = Loc.get("Game", "ship_size", { size });
  return (
    <div
      class={isSunk ? styles.sunk : ""}
      role="img"
      aria-label={isSunk ? `${name}: ${text(OUTCOME_TEXTS.sunk)}` : name}
    >
      {Array.from({ length: size }, (_, cell) => (
        <i key={cell}>{isSunk && "✖"}</i>
      ))}
    </div>
  );
}
