/*
 * Holds the settings and every place they lead to, and shows one of them at a time. A request from
 * settingsStore opens the group, and the place signal says which member is visible. SettingsList
 * changes the place. Closing any of them answers the request, so the player leaves the settings
 * altogether instead of going back to the list.
 */
import { useSignal } from "@preact/signals";
import { Loc } from "../../core/texts/loc";
import { settingsStore } from "../../live/dialogRequests";
import { appState } from "../../platform/appState";
import { Dialog } from "../../ui/Dialog";
import { FullScreenPage } from "../../ui/FullScreenPage";
import { useDialogRequest } from "../../ui/useDialogRequest";
import { CreateAccountWithEmail } from "../account/CreateAccountWithEmail";
import { LoginWithEmail } from "../account/LoginWithEmail";
import { AccountDeletion } from "./AccountDeletion";
import { PrivacySettingsDialog } from "./PrivacySettingsDialog";
import { type Destination, SettingsList } from "./SettingsList";

export function SettingsDialog() {
  const { request, answer } = useDialogRequest(settingsStore);
  const place = useSignal<"settings" | Destination>("settings");
  const isAt = (name: typeof place.value) => request !== null && place.value === name;
  const close = () => {
    answer();
    // The next request has to begin at the list and not where the player left.
    place.value = "settings";
  };
  // Every destination stays rendered and is switched by open alone. A login that changed accounts
  // restarts the app, while one that stayed with the same account just closes.
  return (
    <>
      <Dialog
        open={isAt("settings")}
        title={Loc.get("Profile", "settingsdialog_headertext")}
        analyticsName="settings"
        onclose={close}
      >
        <SettingsList
          goTo={(name) => {
            // The request stays unanswered here, or the place the player goes to would close at
            // once.
            place.value = name;
          }}
        />
      </Dialog>
      <PrivacySettingsDialog open={isAt("privacy")} onclose={close} />
      <AccountDeletion open={isAt("deletion")} onclose={close} />
      <FullScreenPage open={isAt("signUp")} label={Loc.get("Auth", "create_account_title")}>
        <CreateAccountWithEmail onBack={close} onAccountCreated={close} />
      </FullScreenPage>
      <FullScreenPage open={isAt("logIn")} label={Loc.get("Auth", "welcome_back_title")}>
        <LoginWithEmail
          onBack={close}
          onLoggedIn={(didSwitchAccounts) => (didSwitchAccounts ? appState.restart() : close())}
        />
      </FullScreenPage>
    </>
  );
}
