/*
 * Logs a player in with email and password through the shared EmailForm. Its submit turns the
 * account service's answer into a number, 0 after success and otherwise an error code, for which
 * errors names the text.
 */
import { UserAccountErrorCodes as Code } from "../../core/identity/identityRequests";
import { services } from "../../core/services";
import { EmailForm, emailField } from "./EmailForm";

const fields = [
  emailField,
  {
    name: "password",
    input: { type: "password", autocomplete: "current-password" },
    label: "password_label",
    placeholder: "password_login_placeholder",
  },
] as const;

/**
 * Codes that aren't listed are left to EmailForm, so add one here just where login needs words of
 * its own.
 */
const errors = {
  [Code.NoPasswordProvided]: "error_wrong_password",
  [Code.UnknownEmail]: "error_unknown_email",
  [Code.AccountNotFound]: "error_unknown_email",
  [Code.AccountDeleted]: "error_account_deleted",
};

interface LoginWithEmailProps {
  onBack: () => void;
  onLoggedIn: (didSwitchAccounts: boolean) => unknown;
}

export const LoginWithEmail = ({ onBack, onLoggedIn }: LoginWithEmailProps) => (
  <EmailForm
    title="welcome_back_title"
    subtitle="login_subtitle"
    fields={fields}
    button="log_in_button"
    busyButton="logging_in"
    errors={errors}
    submit={async ({ email, password }) => {
      const answer = await services.userAccount.loginToUserAccount(email, password);
      // A refusal may carry code 0, which would read as success, so || puts UnknownError in its
      // place.
      if (!answer.successful) return answer.errorCode || Code.UnknownError;
      services.adMediation.axon.trackAxonLogin("email");
      await onLoggedIn(answer.didSwitchAccounts);
      return 0;
    }}
    onBack={onBack}
  />
);
