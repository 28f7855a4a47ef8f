/*
 * Draws an on/off button whose state lives with the parent: a click only passes the opposite of
 * `checked` to `onChange`, and the look follows when the parent renders the new value.
 */
import { useJuicyButton } from "./pressFeedback";
import styles from "./Switch.module.css";

interface SwitchProps {
  label: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
}

export function Switch({ label, checked, onChange }: SwitchProps) {
  const ref = useJuicyButton<HTMLButtonElement>({});
  return (
    <button
      ref={ref}
      type="button"
      class={styles.switch}
      role="switch"
      aria-label={label}
      aria-checked={checked}
      onClick={() => onChange(!checked)}
    >
      <span />
    </button>
  );
}
