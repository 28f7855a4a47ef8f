/*
 * Offers play as a guest, sign-up by email and the ways into an existing account. Those ways pass
 * through enterAccount, which may first ask a guest who has played. For Apple and Facebook,
 * connect then gets an answer from providers and either hands didSwitchAccounts to the page's
 * owner or sets message. That one signal decides whether the dialog is open and which texts it
 * shows.
 */
import { useSignal } from "@preact/signals";
import type { ComponentChildren } from "preact";
import { useMemo } from "preact/hooks";
import type { ConnectResponse } from "../../core/identity/identityRequests";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { device } from "../../platform/device";
import { signIn } from "../../platform/signIn";
import { KnownETs } from "../../schema/knownTemplates";
import { isFeatureOpen } from "../../simulation/featureGate";
import { Button } from "../../ui/Button";
import { Captain } from "../../ui/Captain";
import { Dialog } from "../../ui/Dialog";
import { GameTitle } from "../../ui/GameLogo";
import { Icon, type IconName } from "../../ui/icons";
import { enterAccount } from "./enterAccount";
import styles from "./WelcomePage.module.css";

/**
 * connect awaits the result inside its try, so a rejection from this callback also ends in the
 * failure message.
 */
type SignedIn = (didSwitchAccounts: boolean) => unknown;

interface WelcomePageProps {
  onContinueAsGuest: () => unknown;
  onSignUpWithEmail: () => void;
  onLoginWithEmail: () => void;
  onLoginWithApple: SignedIn;
  onLoginWithFacebook: SignedIn;
  /** For developers. */
  onSettings?: () => void;
}

/** Lets a newcomer play at once, or bring their account along. */
export function WelcomePage(props: WelcomePageProps) {
  // Read once per mount: a feature that opens or closes while the page is shown changes its
  // buttons at the next mount.
  const offered = useMemo(
    () => ({
      google: isFeatureOpen(KnownETs.FeatureGoogleConnect),
      apple: isFeatureOpen(KnownETs.FeatureAppleConnect),
      facebook: isFeatureOpen(KnownETs.FeatureFacebookConnect),
    }),
    [],
  );
  /** Whose message is shown, by the first words of its texts. */
  const message = useSignal<"not_available" | "apple_connect_failed" | "facebook_connect_failed" | null>(
    null,
  );

  // A guest who answers "signUp" goes to the email sign-up, even if the press was on Apple or
  // Facebook. The promise settles after the question and the chosen step, which Connect needs for
  // its loading state.
  const enter = (logIn: () => unknown) => enterAccount({ logIn, signUp: props.onSignUpWithEmail });

  // A null answer, a refusal and an exception end alike, because a successful answer alone returns
  // before the last line. Apple on a platform other than iOS, for example, gives null and so sets
  // "apple_connect_failed".
  async function connect(provider: "apple" | "facebook", onSignedIn: SignedIn): Promise<void> {
    try {
      const answer = await providers[provider]();
      if (answer?.successful) {
        services.adMediation.axon.trackAxonLogin(provider);
        // The await keeps the callback within the try; with a bare return its rejection would slip
        // past the catch. void drops its result to fit Promise<void>.
        return void (await onSignedIn(answer.didSwitchAccounts));
      }
    } catch {
      // The player may have closed the provider's sheet.
    }
    // Forms the stem of two text keys: "apple" gives "apple_connect_failed", to which the dialog
    // adds "_title" and "_body". A new provider needs both texts.
    message.value = `${provider}_connect_failed`;
  }

  return (
    <main class={styles.page}>
      {props.onSettings && (
        <Button
          look="icon"
          class={styles.settings}
          aria-label="Developer settings"
          onClick={props.onSettings}
        >
          <img src="/assets/common/SettingsIcon.svg" alt="" width={18} height={18} />
        </Button>
      )}
      <div class={styles.captain}>
        <Captain size={112} />
      </div>
      <GameTitle />
      <div class={styles.choices}>
        <Button look="primary" size="large" wide onClick={props.onContinueAsGuest}>
          {Loc.get("App", "play")}
        </Button>
        <Choice icon="envelope" onClick={props.onSignUpWithEmail}>
          {Loc.get("Auth", "signup_with_email")}
        </Choice>
        {offered.google && (
          <Choice
            icon="google"
            onClick={() => {
              message.value = "not_available";
            }}
          >
            {Loc.get("Auth", "signin_with_google")}
          </Choice>
        )}
        {offered.apple && (
          <Connect provider="apple" onClick={() => enter(() => connect("apple", props.onLoginWithApple))} />
        )}
        {offered.facebook && (
          <Connect
            provider="facebook"
            onClick={() => enter(() => connect("facebook", props.onLoginWithFacebook))}
          />
        )}
        <Button look="link" onClick={() => enter(props.onLoginWithEmail)}>
          {Loc.get("Auth", "already_have_account")}
        </Button>
      </div>
      <Dialog
        open={message.value !== null}
        title={message.value ? Loc.get("Auth", `${message.value}_title`) : ""}
        onclose={() => {
          // Null closes the dialog and empties its title and body at once, since they derive from
          // the same signal.
          message.value = null;
        }}
      >
        {message.value && <p>{Loc.get("Auth", `${message.value}_body`)}</p>}
      </Dialog>
    </main>
  );
}

interface ChoiceProps {
  icon: IconName;
  disabled?: boolean;
  onClick: () => unknown;
  children: ComponentChildren;
}

/**
 * What remains in button, disabled and onClick, goes to Button unchanged.
 */
const Choice = ({ icon, children, ...button }: ChoiceProps) => (
  <Button wide {...button}>
    <Icon name={icon} />
    {children}
  </Button>
);

/** Says so while the player is at the provider's. */
function Connect({ provider, onClick }: { provider: "apple" | "facebook"; onClick: () => Promise<void> }) {
  // Kept per button, so a press on Apple doesn't disable Facebook.
  const isConnecting = useSignal(false);
  const press = async () => {
    isConnecting.value = true;
    // Lasts through the guest question, the provider's sheet and the entry into the account.
    // connect turns its failures into a message instead of rejecting, so the button is freed after
    // a failed login too.
    await onClick();
    isConnecting.value = false;
  };
  return (
    <Choice icon={provider} disabled={isConnecting.value} onClick={press}>
      {Loc.get("Auth", isConnecting.value ? `${provider}_connect_loading` : `login_with_${provider}`)}
    </Choice>
  );
}

/** Each asks the player and signs them in with what they show. */
const providers: Record<"apple" | "facebook", () => Promise<ConnectResponse | null>> = {
  async apple() {
    // Null rather than an exception; connect treats both as a failed login, and signIn.apple isn't
    // reached.
    if (device.platform !== "ios") return null;
    return services.userAccount.connectWithApple(await signIn.apple(services.gameConstants.iosBundleName));
  },
  async facebook() {
    const session = await signIn.facebook(services.gameConstants.facebookAppId);
    // A null session is passed on as it is, so connectWithFacebook isn't called without a token.
    return session && services.userAccount.connectWithFacebook(session.token, session.userId);
  },
};
