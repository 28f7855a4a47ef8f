import type { Signal } from "@preact/signals";
import type { ComponentChildren, ComponentType, TargetedInputEvent } from "preact";
import { useState } from "preact/hooks";
import styles from "./kit.module.css";

// What the dialogs of the developer tools are made of. They speak English only.

/** A tool draws itself while it is open, and sets `open` to false to leave. */
export type Tool = ComponentType<ToolProps>;

export interface ToolProps {
  open: Signal<boolean>;
}

export type Tone = "good" | "bad" | "faint";

export const Section = ({ title, children }: { title: string; children: ComponentChildren }) => (
  <section class={styles.section}>
    <h3>{title}</h3>
    {children}
  </section>
);

/** As many in a row as fit, each at least so wide. */
export const Buttons = ({ width = "7.5rem", children }: { width?: string; children: ComponentChildren }) => (
  <div class={styles.buttons} style={{ "--width": width }}>
    {children}
  </div>
);

export const Facts = ({ children }: { children: ComponentChildren }) => (
  <dl class={styles.facts}>{children}</dl>
);

export const Fact = ({
  label,
  tone,
  children,
}: {
  label: string;
  tone?: Tone;
  children: ComponentChildren;
}) => (
  <div>
    <dt>{label}</dt>
    <dd class={tone && styles[tone]}>{children}</dd>
  </div>
);

/** Text as it comes, line by line. */
export const Output = ({ tone, children }: { tone?: Tone; children: ComponentChildren }) => (
  <pre class={`${styles.output} ${tone ? styles[tone] : ""}`} role="status">
    {children}
  </pre>
);

/** What an input needs to show a text and to change it. */
export const bind = (text: Signal<string>) => ({
  value: text.value,
  onInput({ currentTarget }: TargetedInputEvent<HTMLInputElement | HTMLTextAreaElement>) {
    text.value = currentTarget.value;
  },
});

/** Draws a component anew whose data no signal announces. */
export function useRefresh(): () => void {
  const [, setCount] = useState(0);
  return () => setCount((count) => count + 1);
}

const SECONDS = { d: 86_400, h: 3600, m: 60, s: 1 };

/** "1d 1h": the units that are not 0. */
export function formatUnits(seconds: number, smallest: "m" | "s"): string {
  let rest = Math.floor(seconds);
  const parts: string[] = [];
  for (const [unit, length] of Object.entries(SECONDS)) {
    const count = Math.floor(rest / length);
    rest %= length;
    if (count > 0 && length >= SECONDS[smallest]) parts.push(count + unit);
  }
  return parts.join(" ") || `0${smallest}`;
}
