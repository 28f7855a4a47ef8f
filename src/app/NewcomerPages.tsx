import { signal } from "@preact/signals";
import { services } from "../core/services";
import { showSettings } from "../live/dialogRequests";
import { appState } from "../platform/appState";
import { completeAccountSetup, completeAvatar, newcomer } from "./newcomer";
import { findScreen } from "./screens";

const WelcomePage = findScreen("WelcomePage")!;
const CreateAccountWithEmail = findScreen("CreateAccountWithEmail")!;
const LoginWithEmail = findScreen("LoginWithEmail")!;
const PickAvatarPage = findScreen("PickAvatarPage")!;

type AccountScreen = "welcome" | "createAccount" | "loginEmail";

const accountScreen = signal<AccountScreen>("welcome");

const goTo = (screen: AccountScreen) => () => {
  accountScreen.value = screen;
};

/** Another account has another player, and the game starts anew with him. */
const enter = (didSwitchAccounts: boolean) =>
  didSwitchAccounts ? appState.restart() : completeAccountSetup();

/** Who are you, and what do you look like? */
export function NewcomerPages() {
  if (!newcomer.needsAccountSetup.value) return <PickAvatarPage onComplete={completeAvatar} />;
  if (accountScreen.value === "createAccount") {
    return <CreateAccountWithEmail onBack={goTo("welcome")} onAccountCreated={completeAccountSetup} />;
  }
  if (accountScreen.value === "loginEmail") {
    return <LoginWithEmail onBack={goTo("welcome")} onLoggedIn={enter} />;
  }
  return (
    <WelcomePage
      onContinueAsGuest={completeAccountSetup}
      onSignUpWithEmail={goTo("createAccount")}
      onLoginWithEmail={goTo("loginEmail")}
      onLoginWithApple={enter}
      onLoginWithFacebook={enter}
      onSettings={services.gameConstants.isReleaseBuild ? undefined : showSettings}
    />
  );
}
