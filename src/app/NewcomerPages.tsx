import { signal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { services } from "../core/services";
import { showSettings } from "../live/dialogRequests";
import { appState } from "../platform/appState";
import { WelcomePage } from "../screens/account/WelcomePage";
import { lazy } from "./lazy";
import { completeAccountSetup, completeAvatar, newcomer } from "./newcomer";

const CreateAccountWithEmail = lazy(
  () => import("../screens/account/CreateAccountWithEmail"),
  "CreateAccountWithEmail",
);
const LoginWithEmail = lazy(() => import("../screens/account/LoginWithEmail"), "LoginWithEmail");
const PickAvatarPage = lazy(() => import("../screens/onboarding/PickAvatarPage"), "PickAvatarPage");

type AccountScreen = "welcome" | "createAccount" | "loginEmail";

const accountScreen = signal<AccountScreen>("welcome");

const goTo = (screen: AccountScreen) => () => {
  accountScreen.value = screen;
};

/** Another account has another player, and the game starts anew with them. */
const enter = (didSwitchAccounts: boolean) =>
  didSwitchAccounts ? appState.restart() : completeAccountSetup();

/** Who are you, and what do you look like? */
export function NewcomerPages() {
  // While the player reads the first page. What doesn't come now is asked for again when it is needed.
  useEffect(() => void PickAvatarPage.fetch().catch(() => {}), []);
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
