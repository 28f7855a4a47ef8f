/*
 * Tests notifications along both routes: those the backend sends and those the phone schedules
 * itself. Three independent sections make up the dialog, with their own state and their own status
 * line where they need one. The first shows the device's token and can retry the registration, the
 * second posts a command to the backend, and the third schedules or clears local notifications and
 * counts what is pending.
 */
import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { SendTestNotificationCommand } from "../../live/social/notificationCommands";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { useBusy } from "../../ui/useBusy";
import { Buttons, bind, Output, Section, type ToolProps } from "../kit";
import kit from "../kit.module.css";

export const PushNotificationTestDialog = ({ open }: ToolProps) => (
  <Dialog open={open} title="Push Notifications">
    <Token />
    <PushTest />
    <LocalTests />
  </Dialog>
);

function Token() {
  const { pushNotifications } = services;
  // Plain values read while rendering. After a retry it is the change of `busy` that renders the
  // section again and brings in a new token or error. The retry is offered only on a native device
  // that has no token yet.
  const { token, registrationError } = pushNotifications;
  const { busy, run } = useBusy();
  return (
    <Section title="Token">
      <Output>{token ?? "No token (web or not registered)"}</Output>
      {registrationError && <Output tone="bad">{registrationError}</Output>}
      {!token && pushNotifications.isNative && (
        <Buttons>
          <Button
            size="small"
            disabled={busy}
            onClick={() => run(() => pushNotifications.requestPermissionAndRegister().catch(() => {}))}
          >
            {busy ? "Retrying..." : "Retry Registration"}
          </Button>
        </Buttons>
      )}
    </Section>
  );
}

/** The backend sends one to this device. */
function PushTest() {
  const title = useSignal("Test Notification");
  const body = useSignal(`Hello from ${Loc.get("App", "app_name")}!`);
  // Held as the text of the field and converted on sending: "60" becomes 60, and an empty field
  // becomes 0.
  const delay = useSignal("60");
  const status = useSignal("");
  const { busy, run } = useBusy();

  // There are two ways to fail: the backend answers without success, which shows its error code,
  // or the request throws, which shows the error. Either way the promise resolves, so `run` is not
  // left with a rejection.
  async function send(): Promise<void> {
    status.value = "Sending...";
    try {
      const command = new SendTestNotificationCommand(title.value, body.value, Number(delay.value));
      const { successful, errorCode } = await services.social.postCommand(command);
      // The delay is read again after the reply, so an edit made while sending shows up in this
      // text but not in the command.
      status.value = successful
        ? `Sent! Arriving in ~${Number(delay.value)}s`
        : `Failed (error ${errorCode})`;
    } catch (error) {
      status.value = `Error: ${error}`;
    }
  }
  return (
    <Section title="Send Test Notification">
      <label class={kit.field}>
        Title
        <input {...bind(title)} />
      </label>
      <label class={kit.field}>
        Body
        <input {...bind(body)} />
      </label>
      <label class={kit.field}>
        Delay (seconds)
        <input type="number" min={0} max={3600} {...bind(delay)} />
      </label>
      <Buttons>
        <Button look="primary" disabled={busy} onClick={() => run(send)}>
          {busy ? "Sending..." : "Send Test"}
        </Button>
      </Buttons>
      {status.value && <Output>{status}</Output>}
    </Section>
  );
}

/** The phone shows these by itself. */
function LocalTests() {
  const { localNotifications } = services;
  const pending = useSignal(0);
  const status = useSignal("");
  const count = async () => {
    pending.value = await localNotifications.getPendingCount();
  };
  // `void` discards the promise, since an effect may return nothing but a cleanup function.
  useEffect(() => void count(), []);

  // Builds a click handler from an action and the text that reports it. The text is a function
  // because it must be made after the action and the count: scheduling looks at `pending` to tell
  // whether anything is waiting.
  const attempt = (action: () => Promise<void>, outcome: () => string) => async () => {
    try {
      await action();
      // Has to come before `outcome`. With the old count of 0, a successful scheduling would be
      // reported as "Nothing scheduled".
      await count();
      status.value = outcome();
    } catch (error) {
      status.value = `Error: ${error}`;
    }
  };
  return (
    <Section title="Local Notifications">
      <p>{pending} scheduled</p>
      <Buttons>
        <Button
          size="small"
          onClick={attempt(
            () => localNotifications.scheduleTestNotifications(),
            () =>
              pending.value > 0
                ? "Scheduled 10 test notifications (1-min intervals)"
                : "Nothing scheduled (web or not permitted)",
          )}
        >
          Schedule Tests
        </Button>
        <Button
          size="small"
          onClick={attempt(
            () => localNotifications.clearAllScheduled(),
            () => "Cleared all scheduled notifications",
          )}
        >
          Clear All
        </Button>
      </Buttons>
      {status.value && <Output>{status}</Output>}
    </Section>
  );
}
