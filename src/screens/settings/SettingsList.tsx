/*
 * Lists the settings themselves: sound, haptics, language, support, legal links and the account.
 * Switches take effect at once, while bigger matters are passed to the parent through goTo, which
 * shows another dialog or page. Some rows depend on the platform, the build or an open feature.
 * The account part offers to sign up or log in, or names the account already in use.
 */
import { getAccountDescription, getActiveNonDeviceCredential } from "../../core/identity/accounts";
import { services } from "../../core/services";
import { NotificationType } from "../../core/sound/hapticsManager";
import { Loc } from "../../core/texts/loc";
import { showDeveloperMenu } from "../../live/dialogRequests";
import { appState } from "../../platform/appState";
import { device } from "../../platform/device";
import { KnownETs } from "../../schema/knownTemplates";
import { isFeatureOpen } from "../../simulation/featureGate";
import { Button } from "../../ui/Button";
import { writeToSupport } from "../../ui/supportMail";
import { useBusy } from "../../ui/useBusy";
import { enterAccount } from "../account/enterAccount";
import { LanguageChoice } from "./LanguageChoice";
import { PrivacyPolicyLink, TermsLink } from "./legalLinks";
import { PreferenceSwitch } from "./PreferenceSwitch";
import { SettingRow } from "./SettingRow";
import styles from "./settings.module.css";

const text = (key: string) => Loc.get("Profile", key);

/** Where the settings lead, closing behind the player. */
export type Destination = "privacy" | "signUp" | "logIn" | "deletion";

interface SettingsListProps {
  /**
   * Only reports where to go; the parent has to swap the list for that place.
   */
  goTo: (destination: Destination) => void;
}

export function SettingsList({ goTo }: SettingsListProps) {
  const { environment, gameConstants, haptics, sounds, userAccount } = services;
  // The haptics switch needs native haptics, the language row an open feature, and the restore
  // button iOS. The developer button is left out of release builds. Without an active game account
  // the last line reads "ID: Unknown".
  return (
    <>
      <SettingRow label={text("settingsdialog_soundeffects")}>
        <PreferenceSwitch
          label={Loc.get("App", "scraped_toggle_sound_effects")}
          refusal="SFXMuted"
          onChange={(isMuted) => {
            // PreferenceSwitch only stores the choice. The running sound service has to be told as
            // well to follow it at once.
            sounds.sfxMuted = isMuted;
          }}
        />
      </SettingRow>
      {haptics.isNative && (
        <SettingRow label={text("settingsdialog_haptics")}>
          <PreferenceSwitch
            label={Loc.get("App", "scraped_toggle_haptics")}
            refusal="HapticsMuted"
            onChange={(isMuted) => {
              // As with the sounds, the service in use is told besides the stored preference.
              haptics.muted = isMuted;
            }}
          />
        </SettingRow>
      )}
      {isFeatureOpen(KnownETs.FeatureLocalization) && (
        <SettingRow label={text("localedialog_headertext")}>
          <LanguageChoice />
        </SettingRow>
      )}
      <div class={styles.buttons}>
        <Button onClick={() => writeToSupport("Support Request")}>
          {text("settingsdialog_contactsupport")}
        </Button>
        {device.platform === "ios" && <RestoreButton />}
      </div>
      <div class={styles.links}>
        <TermsLink />
        <PrivacyPolicyLink />
      </div>
      <Account goTo={goTo} />
      <div class={styles.links}>
        <Button look="link" onClick={() => goTo("deletion")}>
          {text("settingsdialog_deletetext")}
        </Button>
        <Button look="link" onClick={() => goTo("privacy")}>
          {text("settingsdialog_privacysettings")}
        </Button>
      </div>
      <p class={styles.version}>
        {`v${environment.versionText} \u00a0·\u00a0 ID: ${userAccount.activeGameAccount?.gameAccountId ?? "Unknown"}`}
      </p>
      {!gameConstants.isReleaseBuild && (
        <Button look="outlined" wide onClick={() => void showDeveloperMenu()}>
          Developer
        </Button>
      )}
    </>
  );
}

/** What the store knows of the player's purchases is brought back by a new start. */
function RestoreButton() {
  // Disables the button while a restore is under way.
  const { busy, run } = useBusy();
  const restore = async () => {
    // A failed call counts as nothing restored, so the player feels the error haptic instead of
    // the promise rejecting.
    const isRestored = await services.iap.recoverPurchases().catch(() => false);
    services.haptics.notification(isRestored ? NotificationType.Success : NotificationType.Error);
    // Restarts only after a success. Otherwise the settings stay open and the player can try
    // again.
    if (isRestored) appState.restart();
  };
  return (
    <Button disabled={busy} onClick={() => run(restore)}>
      {text("settingsdialog_restorepurchases")}
    </Button>
  );
}

/**
 * Names the account if it has a credential other than the device's own, and otherwise offers to
 * create one or log in.
 */
function Account({ goTo }: SettingsListProps) {
  const { activeAccount } = services.userAccount;
  // An account known only by its device still gets the buttons, as it has no login to name.
  if (activeAccount && getActiveNonDeviceCredential(activeAccount)) {
    // An account without a description leaves the name in the sentence empty.
    const account = getAccountDescription(activeAccount) ?? "";
    return <p class={styles.account}>{Loc.get("Profile", "settingsdialog_loggedinwith", { account })}</p>;
  }
  // The second button hands both ways to enterAccount, so the player may end up at the login or at
  // signing up.
  return (
    <div class={styles.account}>
      <Button look="primary" haptic="medium" wide onClick={() => goTo("signUp")}>
        {text("settingsdialog_createaccount")}
      </Button>
      <Button
        look="link"
        onClick={() => enterAccount({ logIn: () => goTo("logIn"), signUp: () => goTo("signUp") })}
      >
        {text("settingsdialog_alreadysignedup")}
      </Button>
    </div>
  );
}
