import { Loc } from "../core/texts/loc";
import { appState } from "../platform/appState";
import { Button } from "../screens/common/Button";
import { EmptyState } from "../screens/common/Page";
import styles from "./BrokenPage.module.css";

/** In place of a game that can't go on. */
export const BrokenPage = () => (
  <div class={styles.page} role="alert">
    <EmptyState>{Loc.get("System", "broken_title")}</EmptyState>
    <Button look="primary" onClick={() => appState.restart()}>
      {Loc.get("System", "broken_reload")}
    </Button>
  </div>
);
