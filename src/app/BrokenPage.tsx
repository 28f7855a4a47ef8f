import { Loc } from "../core/texts/loc";
import { appState } from "../platform/appState";
import { Button } from "../ui/Button";
import { EmptyState } from "../ui/Page";
import styles from "./BrokenPage.module.css";

/** In place of a game that can't go on. */
export const BrokenPage = () => (
  <RestartPage title={Loc.get("System", "broken_title")} button={Loc.get("System", "broken_reload")} />
);

/** In place of a game that goes on in another page or on another device. Here it can go on from there. */
export const ElsewherePage = () => (
  <RestartPage title={Loc.get("Auth", "welcome_back_title")} button={Loc.get("App", "buttontext_resume")} />
);

const RestartPage = ({ title, button }: { title: string; button: string }) => (
  <main class={styles.page}>
    <div role="alert">
      <EmptyState>{title}</EmptyState>
    </div>
    <Button look="primary" onClick={() => appState.restart()}>
      {button}
    </Button>
  </main>
);
