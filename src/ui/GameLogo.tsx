import { Loc } from "../core/texts/loc";
import styles from "./GameLogo.module.css";

/** The same as the title of a page. */
export const GameTitle = () => (
  <h1 class={styles.title}>
    <GameLogo />
  </h1>
);

/** The ship rides at anchor. */
export const GameLogo = () => (
  <img
    class={styles.logo}
    src="/assets/game/logo.png"
    alt={Loc.get("App", "app_name")}
    width={720}
    height={400}
    decoding="sync"
  />
);
