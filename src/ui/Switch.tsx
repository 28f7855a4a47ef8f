import { SfxId } from "../core/sound/sfxId";
import { impact, playSfx } from "./pressFeedback";
import styles from "./Switch.module.css";

interface SwitchProps {
  label: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
}

/** Only turning on is answered, and after the change: so sound and vibration tell that they are back. */
export function Switch({ label, checked, onChange }: SwitchProps) {
  const turn = () => {
    onChange(!checked);
    if (checked) return;
    playSfx(SfxId.ButtonClick);
    impact();
  };
  return (
    <button
      type="button"
      class={styles.switch}
      role="switch"
      aria-label={label}
      aria-checked={checked}
      onClick={turn}
    >
      <span />
    </button>
  );
}
