/*
 * Sets up the shared email form for signing up, with its fields, password rules and request. The
 * form calls check before submit, so no request goes out for a password that breaks a rule. A text
 * key from check or a code other than 0 from submit is shown as an error.
 */
import { UserAccountErrorCodes } from "../../core/identity/identityRequests";
import { services } from "../../core/services";
import { EmailForm, emailField } from "./EmailForm";

const SHORTEST_PASSWORD = 6;

const fields = [
  emailField,
  {
    name: "password",
    input: { type: "password", autocomplete: "new-password" },
    label: "password_label",
    placeholder: "password_placeholder",
  },
  {
    name: "confirmation",
    input: { type: "password", autocomplete: "new-password" },
    label: "confirm_password_label",
    placeholder: "confirm_password_placeholder",
  },
] as const;

interface CreateAccountWithEmailProps {
  onBack: () => void;
  onAccountCreated: () => unknown;
}

export const CreateAccountWithEmail = ({ onBack, onAccountCreated }: CreateAccountWithEmailProps) => (
  <EmailForm
    title="create_account_title"
    subtitle="create_account_subtitle"
    fields={fields}
    button="create_account_button"
    busyButton="creating_account"
    errors={{ [UserAccountErrorCodes.DuplicateEmail]: "error_duplicate_email" }}
    check={({ password, confirmation }) => {
      // Comes first, so a password that is both too short and mistyped is reported as too short.
      if (password.length < SHORTEST_PASSWORD) return "password_too_short";
      if (password !== confirmation) return "passwords_not_match";
    }}
    submit={async ({ email, password }) => {
      const { appId } = services.gameConstants;
      const answer = await services.userAccount.createUserAccount(appId, email, password);
      // A failure without a code must not return 0, which the form takes for success.
      if (!answer.successful) return answer.errorCode || UserAccountErrorCodes.UnknownError;
      services.adMediation.axon.trackAxonSignUp("email");
      // Awaited so that the form stays busy until the caller is done.
      await onAccountCreated();
      return 0;
    }}
    onBack={onBack}
  />
);
