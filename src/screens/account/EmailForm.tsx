/*
 * Draws an email form whose fields, texts and request come from the caller, and takes it from
 * typing to answer. Every keystroke goes into one signal of values; send works on a trimmed copy,
 * looks for mistakes and only then submits. A single text key holds the current error, and a busy
 * flag spans the request.
 */
import { useSignal } from "@preact/signals";
import { UserAccountErrorCodes as Code } from "../../core/identity/identityRequests";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Card } from "../../ui/Card";
import { BackButton, PageHeader } from "../../ui/Page";
import styles from "./EmailForm.module.css";

type Values = Record<"email" | "password" | "confirmation", string>;

interface Field {
  name: keyof Values;
  input: ({ type: "email" } | { type: "password" }) & { autocomplete: string };
  label: string;
  placeholder: string;
}

/** All texts are keys of the sheet "Auth". */
interface EmailFormProps {
  title: string;
  subtitle: string;
  fields: readonly Field[];
  button: string;
  busyButton: string;
  /** What is wrong with the input, if anything. */
  check?: (values: Values) => string | undefined;
  /** Answers with an error code, or 0. */
  submit: (values: Values) => Promise<number>;
  /** What the player is told for an error code, beside what every form says. */
  errors: Record<number, string>;
  onBack: () => void;
}

export const emailField = {
  name: "email",
  input: { type: "email", autocomplete: "email" },
  label: "email_label",
  placeholder: "email_placeholder",
} as const;

const commonErrors: Record<number, string> = {
  [Code.NoEmailProvided]: "error_invalid_email",
  [Code.InvalidEmailProvided]: "error_invalid_email",
  [Code.AccountBanned]: "error_account_banned",
  [Code.AccountSuspended]: "error_account_suspended",
  [Code.AccountLocked]: "error_account_locked",
  [Code.RequestTimedOut]: "error_network",
};

export function EmailForm(props: EmailFormProps) {
  // All three values exist from the start, so a form without a confirmation passes on an empty
  // string, not undefined.
  const values = useSignal<Values>({ email: "", password: "", confirmation: "" });
  const error = useSignal("");
  const isBusy = useSignal(false);

  async function send(event: Event): Promise<void> {
    // Otherwise the browser would submit the form itself and leave the page.
    event.preventDefault();
    // An email of spaces alone becomes empty and counts as missing. The password stays as typed,
    // since spaces may belong to it.
    const input = { ...values.value, email: values.value.email.trim() };
    // Empty fields are reported before the caller's rules are asked. Without a mistake this also
    // clears the error of the last attempt.
    error.value = findMistake(input) ?? props.check?.(input) ?? "";
    // Stops a second submit event that arrives before the button is drawn as disabled.
    if (error.value || isBusy.value) return;
    isBusy.value = true;
    try {
      const code = await props.submit(input);
      // The caller's text wins over the common one, and a code in neither table becomes
      // "error_unknown".
      if (code) error.value = props.errors[code] ?? commonErrors[code] ?? "error_unknown";
    } catch {
      // Takes any rejection of submit, so the flag below is reset after a failure too.
      error.value = "error_network";
    }
    isBusy.value = false;
  }

  return (
    <main class={styles.page}>
      <PageHeader title={Loc.get("Auth", props.title)} left={<BackButton onClick={props.onBack} />} />
      <p class={styles.subtitle}>{Loc.get("Auth", props.subtitle)}</p>
      <Card>
        <form class={styles.form} onSubmit={send}>
          {props.fields.map(({ name, input, label, placeholder }) => (
            <label key={name}>
              {Loc.get("Auth", label)}
              <input
                {...input}
                name={name}
                placeholder={Loc.get("Auth", placeholder)}
                value={values.value[name]}
                onInput={({ currentTarget }) => {
                  // A new object each time, because a signal only notices assignment, not a change
                  // inside its value.
                  values.value = { ...values.value, [name]: currentTarget.value };
                }}
              />
            </label>
          ))}
          {error.value && (
            <p class={styles.error} role="alert">
              {Loc.get("Auth", error.value)}
            </p>
          )}
          <Button look="primary" type="submit" wide disabled={isBusy.value}>
            {Loc.get("Auth", isBusy.value ? props.busyButton : props.button)}
          </Button>
        </form>
      </Card>
      <img class={styles.narrator} src="/assets/common/narrator/narrator_wink.png" alt="" />
    </main>
  );
}

/**
 * Looks for emptiness only; comparing the confirmation is left to the caller's check.
 */
function findMistake({ email, password }: Values): string | undefined {
  if (!email) return "email_required";
  if (!password) return "password_required";
}
