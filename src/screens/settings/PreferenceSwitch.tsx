/*
 * Shows a switch that is on when the player wants something, while the preference behind it stores
 * the refusal. A preference not yet set counts as no refusal.
 */
import { services } from "../../core/services";
import { Switch } from "../../ui/Switch";

interface PreferenceSwitchProps {
  label: string;
  /** The preference that keeps what the player does not want. */
  refusal: string;
  onChange?: (isRefused: boolean) => void;
}

export const PreferenceSwitch = ({ label, refusal, onChange }: PreferenceSwitchProps) => (
  <Switch
    label={label}
    checked={!services.preferences.GetBool(refusal, false)}
    onChange={(isWanted) => {
      // Switching off stores true, and onChange then receives that same inverted value.
      services.preferences.SetBool(refusal, !isWanted);
      onChange?.(!isWanted);
    }}
  />
);
