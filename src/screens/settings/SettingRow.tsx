/*
 * Puts a setting's label in front of the control that changes it, with a description in small type
 * if there is one.
 */
import type { ComponentChildren } from "preact";
import styles from "./settings.module.css";

interface SettingRowProps {
  label: string;
  description?: string;
  /** What changes the setting. */
  children: ComponentChildren;
}

export const SettingRow = ({ label, description, children }: SettingRowProps) => (
  <div class={styles.row}>
    <p>
      {label}
      {description && <small>{description}</small>}
    </p>
    {children}
  </div>
);
