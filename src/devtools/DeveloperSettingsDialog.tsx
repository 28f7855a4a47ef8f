/*
 * Shows the developer menu: a search field, a button that turns the order round, and a grid of
 * actions. The search text and the direction are signals of the module, so they outlast closing
 * the dialog. A pressed action is handed `close` and decides itself whether the menu goes away; if
 * it fails, the error goes to `tellFailure`.
 */
import { signal } from "@preact/signals";
import { isDeveloperMenuOpen } from "../live/dialogRequests";
import { Button } from "../ui/Button";
import { Dialog } from "../ui/Dialog";
import styles from "./DeveloperSettingsDialog.module.css";
import { bind } from "./kit";
import kit from "./kit.module.css";
import { getOutcomeActions, type MenuAction, menuActions } from "./menuActions";
import { tellFailure } from "./openTools";

const search = signal("");
const isAscending = signal(true);

const close = () => {
  isDeveloperMenuOpen.value = false;
};

export function DeveloperSettingsDialog() {
  // A match may have begun or ended since the last opening.
  isDeveloperMenuOpen.value;
  // The outcome actions are added after arranging, so they stay last whatever the search or
  // direction.
  const actions = [...arrange(menuActions, search.value, isAscending.value), ...getOutcomeActions()];
  return (
    <Dialog open={isDeveloperMenuOpen} title="Developer" cardClass={kit.wide}>
      <div class={styles.toolbar}>
        <input type="search" placeholder="Search..." aria-label="Search" {...bind(search)} />
        <Button
          look="outlined"
          onClick={() => {
            isAscending.value = !isAscending.value;
          }}
        >
          {isAscending.value ? "↑ A-Z" : "↓ Z-A"}
        </Button>
      </div>
      <div class={styles.grid}>
        {actions.map((action) => (
          <Button
            key={action.label}
            look="plain"
            class={styles.action}
            style={{ background: action.color }}
            onClick={() => void attempt(action)}
          >
            <Label text={action.label} />
          </Button>
        ))}
      </div>
    </Dialog>
  );
}

/**
 * The `await` inside the try catches a rejected promise as well as a direct throw; the click
 * handler itself drops the promise.
 */
const attempt = async ({ run }: MenuAction) => {
  try {
    await run(close);
  } catch (error) {
    tellFailure(error);
  }
};

/** The emoji stands above the name. */
function Label({ text }: { text: string }) {
  const [emoji, ...words] = text.split(" ");
  return (
    <>
      <span>{emoji}</span> {words.join(" ")}
    </>
  );
}

/**
 * Without this the emoji or a plus would decide the order: "🔄 +TurnsPlayed" sorts as
 * "turnsplayed".
 */
const sortKey = (label: string) => label.replace(/[^\p{L}\p{N}]/gu, "").toLowerCase();

function arrange(
  actions: readonly MenuAction[],
  search: string,
  isAscending: boolean,
): readonly MenuAction[] {
  const wanted = search.trim().toLowerCase();
  const direction = isAscending ? 1 : -1;
  // `filter` makes a new array, so `sort` leaves the shared list as it was. An empty search keeps
  // every action.
  return actions
    .filter(({ label }) => label.toLowerCase().includes(wanted))
    .sort((one, other) => direction * sortKey(one.label).localeCompare(sortKey(other.label)));
}
