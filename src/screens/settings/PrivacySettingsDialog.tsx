/*
 * Shows the privacy choices in a dialog: a button to manage consent, a switch for each thing the
 * player may refuse, and links. The switches keep their state in the preferences through
 * PreferenceSwitch, so there is nothing to save on closing. The consent button appears only when
 * the compliance service asks for it.
 */
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { useBusy } from "../../ui/useBusy";
import { PrivacyPolicyLink } from "./legalLinks";
import { PreferenceSwitch } from "./PreferenceSwitch";
import { SettingRow } from "./SettingRow";
import styles from "./settings.module.css";

/**
 * Adds the dialog's prefix, so "headertext" becomes privacysettingsdialog_headertext.
 */
const text = (key: string) => Loc.get("Profile", `privacysettingsdialog_${key}`);

/** What the player may refuse, with the preference that keeps their refusal. */
const choices = [
  { name: "analytics", refusal: "AnalyticsOptOut" },
  { name: "personalized_ads", refusal: "PersonalizedAdsOptOut" },
];

interface PrivacySettingsDialogProps {
  open: boolean;
  onclose: () => void;
}

export const PrivacySettingsDialog = ({ open, onclose }: PrivacySettingsDialogProps) => (
  <Dialog open={open} title={text("headertext")} onclose={onclose}>
    <PrivacySettings />
  </Dialog>
);

/**
 * Apart from the dialog, so the busy state belongs to the contents and not to the frame around
 * them.
 */
function PrivacySettings() {
  const { compliance } = services;
  // The consent call goes through run, and busy disables its button in the meantime.
  const { busy, run } = useBusy();
  // Each name leads to three texts. "analytics" gives privacysettingsdialog_analytics, the same
  // with _desc, and scraped_toggle_analytics, so a new entry in choices needs all three.
  return (
    <>
      {compliance.shouldShowPrivacySettingsButton() && (
        <div class={styles.buttons}>
          <Button disabled={busy} onClick={() => run(() => compliance.onPrivacySettingsClicked())}>
            {text("manage_consent")}
          </Button>
        </div>
      )}
      {choices.map(({ name, refusal }) => (
        <SettingRow key={name} label={text(name)} description={text(`${name}_desc`)}>
          <PreferenceSwitch label={Loc.get("Profile", `scraped_toggle_${name}`)} refusal={refusal} />
        </SettingRow>
      ))}
      <div class={styles.links}>
        <PrivacyPolicyLink />
        <Button look="link" onClick={() => alert(Loc.get("App", "data_export_unavailable"))}>
          {text("download_data")}
        </Button>
      </div>
    </>
  );
}
