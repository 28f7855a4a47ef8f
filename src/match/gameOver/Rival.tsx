/*
 * Draws one side of the result: the face, the name and the fleet, with sun, ribbon and brass for
 * the winner. The fleet is given as ship sizes plus a bare count of hits, so the marked cells show
 * how much was hit, not where.
 */
import { Loc } from "../../core/texts/loc";
import { Avatar } from "../../ui/Avatar";
import { Ribbon } from "../../ui/marks";
import { OUTCOME_TEXTS } from "../outcomeTexts";
import styles from "./Rival.module.css";

interface RivalProps {
  name: string;
  picture: string;
  hasWon: boolean;
  shipSizes: readonly number[];
  /** How many cells of the fleet were hit. */
  damagedCount: number;
}

/**
 * Starts from 0, so an empty list is fine; the first ship relies on that.
 */
const cellsOf = (sizes: readonly number[]) => sizes.reduce((sum, size) => sum + size, 0);

/** One of the two, with what the match left of their fleet. The damage fills it from the first ship on. */
export const Rival = ({ name, picture, hasWon, shipSizes, damagedCount }: RivalProps) => (
  <div class={`${styles.rival} ${hasWon ? styles.winner : styles.loser}`}>
    <div class={styles.face}>
      {hasWon && <img class={styles.sun} src="/assets/common/RisingSun.png" alt="" />}
      <Avatar src={picture} size={88} color={hasWon ? "var(--brass)" : "var(--shallow)"} />
      {hasWon && (
        <div class={styles.label}>
          <Ribbon tone="brass">{Loc.get("Game", "winner")}</Ribbon>
        </div>
      )}
    </div>
    <b class={styles.name}>{name}</b>
    <div
      class={styles.fleet}
      role="img"
      aria-label={`${Loc.get("Game", OUTCOME_TEXTS.impact)} ${damagedCount}/${cellsOf(shipSizes)}`}
    >
      {shipSizes.map((size, ship) => {
        // The cells of all ships before this one, which turns a cell's place in its ship into a
        // place in the fleet.
        const before = cellsOf(shipSizes.slice(0, ship));
        return (
          <div key={ship}>
            {Array.from({ length: size }, (_, cell) => {
              // With ships of 5, 4 and 3 and 6 hits, the first ship is marked throughout, the
              // second only in its first cell (5 + 0 < 6), and the third not at all.
              const isDamaged = before + cell < damagedCount;
              return (
                <i key={cell} class={isDamaged ? styles.damaged : ""}>
                  {isDamaged && "✖"}
                </i>
              );
            })}
          </div>
        );
      })}
    </div>
  </div>
);
