/*
 * Lets a developer try the tutorial overlay with a chosen pose, arrow, text and target. The
 * controls only write signals; one effect turns these into a preview driver and puts it into
 * `services.ftue.activeDriver`, and its cleanup takes it out again. The target decides whether
 * there is a preview at all: null means none, an empty string one without a highlight, and a key
 * one that points at the button with that key. Every way of stopping therefore comes down to
 * changing the target or closing the dialog.
 */
import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { narratorPoses } from "../../match/tutorial/speech";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { FtueHighlightable } from "../../ui/FtueHighlightable";
import { Buttons, bind, Section, type ToolProps } from "../kit";
import { createPreview } from "../tutorialPreview";
import styles from "./FtueTestDialog.module.css";

const poses = Object.keys(narratorPoses);

/**
 * The keys go to the preview as they are and also serve as the accessible names of the buttons;
 * the signs are only what the eye sees.
 */
const directions = { auto: "🔄", up: "⬆️", down: "⬇️", left: "⬅️", right: "➡️" };

/**
 * Each key is used three times: as the preview's target, as the `highlightKey` of the button's
 * wrapper and as the name of its class in the style sheet. Renaming one means renaming it in the
 * styles and the test too.
 */
const targets = {
  ftue_test_small: "Small",
  ftue_test_medium: "Medium Button",
  ftue_test_large: "Large Wide Button",
  ftue_test_icon: "⭐",
};

const GREETING = "Ahoy, I'm Pip, your guide! Tap the highlighted button to continue!";

/** Shows what a tutorial step looks like, over buttons of its own. */
export function FtueTestDialog({ open }: ToolProps) {
  /** Empty for a preview that points at nothing. */
  const target = useSignal<string | null>(null);
  const pose = useSignal(poses[0]!);
  const arrowDirection = useSignal("auto");
  const text = useSignal(GREETING);
  // It need not touch the driver: the change of target runs the cleanup of the effect below, which
  // removes it.
  const stop = () => {
    target.value = null;
  };
  // A change of pose or arrow during a preview removes the old driver and installs a new one. The
  // text is not among the dependencies, so what is typed meanwhile appears with the next preview
  // that gets built.
  useEffect(() => {
    if (target.value === null || !open.value) return;
    const { ftue } = services;
    // A running script has to end before the preview takes its place as the active driver.
    ftue.forceComplete();
    const preview = createPreview({
      target: target.value,
      pose: pose.value,
      arrowDirection: arrowDirection.value,
      text: text.value,
      stop,
    });
    ftue.activeDriver = preview;
    return () => {
      // Another driver may have taken over in the meantime, and that one must stay.
      if (ftue.activeDriver === preview) ftue.activeDriver = null;
    };
  }, [open.value, target.value, pose.value, arrowDirection.value]);
  // Subscribes once, on mounting. The handler still sees the current target, because it reads the
  // signal and not a value captured at the first render.
  useEffect(
    () =>
      services.ftueEvents.on(({ type }) => {
        if (type === "TapAnywhere" && target.value === "") stop();
      }),
    [],
  );

  const name = pose.value.replace("Narrator", "");
  return (
    <Dialog open={open} title="FTUE Test">
      <Section title="Pip Pose">
        <Button
          onClick={() => {
            // The remainder leads from the last pose back to the first: with five poses, index 4
            // gives (4 + 1) % 5 = 0.
            pose.value = poses[(poses.indexOf(pose.value) + 1) % poses.length]!;
          }}
        >
          <img
            src={`/assets/common/narrator/narrator_${narratorPoses[pose.value]}.png`}
            alt=""
            width={64}
            height={64}
          />
          {name}
        </Button>
      </Section>
      <Section title="Arrow Direction">
        <Buttons width="2.75rem">
          {Object.entries(directions).map(([direction, sign]) => (
            <Button
              key={direction}
              size="small"
              look={direction === arrowDirection.value ? "primary" : "secondary"}
              class={styles.direction}
              aria-label={direction}
              aria-pressed={direction === arrowDirection.value}
              onClick={() => {
                arrowDirection.value = direction;
              }}
            >
              {sign}
            </Button>
          ))}
        </Buttons>
      </Section>
      <Section title="Preview Text">
        <textarea rows={2} class={styles.text} aria-label="Preview Text" {...bind(text)} />
      </Section>
      <Section title="Highlight Targets">
        <small>Tap a button below to preview the FTUE overlay highlighting it.</small>
        <div class={styles.targets}>
          {Object.entries(targets).map(([key, label]) => (
            <FtueHighlightable key={key} highlightKey={key} class={styles[key]}>
              <Button
                look={key === target.value ? "primary" : "secondary"}
                aria-pressed={key === target.value}
                onClick={() => {
                  // Pressing the button that is already highlighted ends its preview.
                  target.value = key === target.value ? null : key;
                }}
              >
                {label}
              </Button>
            </FtueHighlightable>
          ))}
        </div>
      </Section>
      <Buttons>
        <Button
          size="small"
          onClick={() => {
            target.value = "";
          }}
        >
          🎭 No Highlight
        </Button>
        <Button size="small" look="cancel" onClick={stop}>
          ⏹️ Stop Preview
        </Button>
      </Buttons>
    </Dialog>
  );
}
