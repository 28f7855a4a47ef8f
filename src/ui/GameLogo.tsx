import { Loc } from "../core/texts/loc";
import styles from "./GameLogo.module.css";

/** The ship rides at anchor. */
export const GameLogo = () => (
  <h1 class={styles.logo}>
    <img
      src="/assets/game/logo.png"
      alt={Loc.get("App", "app_name")}
      width={720}
      height={400}
      decoding="sync"
    />
  </h1>
);
