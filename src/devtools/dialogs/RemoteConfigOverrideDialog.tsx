/*
 * Lets a developer force the variants of experiments. The fields edit a map of strings, and
 * nothing is applied until the dialog closes: then `readOverrides` turns the texts into numbers,
 * `isSame` compares them with what was stored at the start, and only a difference is saved and
 * followed by a restart. Looking around without a change therefore costs nothing.
 */
import { signal, useSignal } from "@preact/signals";
import { useMemo } from "preact/hooks";
import { services } from "../../core/services";
import { appState } from "../../platform/appState";
import { createSetExperimentOverridesCommand } from "../../simulation/commands";
import { ExperimentNames } from "../../simulation/experiments/experimentNames";
import { gameState } from "../../simulation/gameState";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { bind, type ToolProps } from "../kit";
import styles from "./RemoteConfigOverrideDialog.module.css";

type Overrides = Record<string, number>;

/**
 * Lives outside the component, so the search text is still there when the dialog is opened again.
 */
const search = signal("");

/** Closing it applies what was changed, and starts the game anew with it. */
export function RemoteConfigOverrideDialog({ open }: ToolProps) {
  // A copy taken once per mount. It is what the inputs start from and what the result is compared
  // with on closing, so it must not follow later changes.
  const stored = useMemo<Overrides>(() => ({ ...gameState.player.proto.experimentOverrides }), []);
  // Holds every stored override, even for an experiment that is not in the list, so closing does
  // not drop those by accident.
  const inputs = useSignal<Record<string, string>>(
    Object.fromEntries(Object.entries(stored).map(([key, variant]) => [key, String(variant)])),
  );
  const experiments = useMemo(readExperiments, []);
  const wanted = search.value.trim().toLowerCase();
  // Matches the key or the label, ignoring case. An empty search is contained in any name and so
  // shows the whole list.
  const shown = experiments.filter(({ key, label }) =>
    [key, label].some((name) => name.toLowerCase().includes(wanted)),
  );

  const close = async () => {
    open.value = false;
    const overrides = readOverrides(inputs.value, stored);
    if (!isSame(overrides, stored)) await applyOverrides(overrides);
  };
  return (
    <Dialog
      open={open}
      onclose={close}
      title="Experiment Overrides"
      footer={
        <Button
          onClick={() => {
            // Without any inputs the result is an empty set, so closing removes all overrides,
            // including those the search hides at the moment.
            inputs.value = {};
          }}
        >
          Clear All
        </Button>
      }
    >
      <input
        type="search"
        placeholder="Search experiments..."
        aria-label="Search experiments"
        {...bind(search)}
      />
      <ul class={styles.experiments}>
        {shown.map(({ key, label, variant }) => (
          <li key={key}>
            <label for={key}>
              <b>{label}</b>
              <code>{key}</code>
              Current: {variant}
            </label>
            <input
              id={key}
              // Of type "number" it would say that half a number is empty.
              type="text"
              placeholder="-"
              value={inputs.value[key] ?? ""}
              onInput={({ currentTarget }) => {
                // A new object is needed, as a signal notices a new value and not a change inside
                // the old one.
                inputs.value = { ...inputs.value, [key]: currentTarget.value };
              }}
            />
          </li>
        ))}
      </ul>
    </Dialog>
  );
}

const readExperiments = () =>
  Object.entries(ExperimentNames)
    .map(([label, key]) => ({ key, label, variant: services.experiments.getVariant(key) }))
    .sort((one, other) => one.label.localeCompare(other.label));

/** Variants are whole numbers of 32 bits. An input that is none leaves what was stored; an empty one removes it. */
export function readOverrides(inputs: Record<string, string>, stored: Overrides): Overrides {
  const overrides: Overrides = {};
  for (const [key, input] of Object.entries(inputs)) {
    if (input.trim() === "") continue;
    const variant = Number(input);
    // `| 0` cuts a number to a signed 32-bit integer, so only such integers equal their result.
    // "2" is kept as 2. "1.5" becomes 1, "abc" turns from NaN into 0 and 2147483648 goes negative:
    // none of them match, and the stored variant stands in.
    const kept = variant === (variant | 0) ? variant : stored[key];
    // An invalid input for an experiment that had no override leaves no entry at all.
    if (kept !== undefined) overrides[key] = kept;
  }
  return overrides;
}

/**
 * The count has to match too: comparing { a: 1 } with { a: 1, b: 2 } entry by entry would not
 * notice that b was removed.
 */
const isSame = (one: Overrides, other: Overrides) =>
  Object.keys(one).length === Object.keys(other).length &&
  Object.entries(one).every(([key, variant]) => other[key] === variant);

async function applyOverrides(overrides: Overrides): Promise<void> {
  const { simulation } = services;
  // The order is essential: the command must be through the simulation before the save, and the
  // save finished before the restart, or the new start could come up without the overrides. If
  // either step fails, there is no restart.
  await simulation.enqueue(createSetExperimentOverridesCommand(overrides));
  await simulation.forceSaveNow();
  appState.restart();
}
