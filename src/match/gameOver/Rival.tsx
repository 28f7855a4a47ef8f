import { Loc } from "../../core/texts/loc";
import { Avatar } from "../../ui/Avatar";
import { Ribbon } from "../../ui/marks";
import styles from "./Rival.module.css";

interface RivalProps {
  name: string;
  picture: string;
  hasWon: boolean;
  shipSizes: readonly number[];
  /** How many cells of the fleet were hit. */
  damagedCount: number;
}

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
    <div class={styles.fleet}>
      {shipSizes.map((size, ship) => {
        const before = shipSizes.slice(0, ship).reduce((sum, each) => sum + each, 0);
        return (
          <div key={ship}>
            {Array.from({ length: size }, (_, cell) => {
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
