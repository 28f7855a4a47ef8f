/*
 * Sends test errors down the different paths by which a crash report can arise, and shows one
 * status line about the latest. The script tests take a time stamp and return their text straight
 * away. The native tests are asynchronous and get a `say` function instead, since two of them end
 * the app and must speak before they do. Their section is drawn only where `crashTest` exists.
 */
import { useSignal } from "@preact/signals";
import { services } from "../../core/services";
import { crashKit } from "../../platform/crashKit";
import { type CrashStatus, type CrashTest, crashTest } from "../../platform/crashTest";
import { runtime } from "../../platform/runtime";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { Buttons, Output, Section, type ToolProps } from "../kit";

const NOT_STARTED = "Bugsnag not started — no API key";
const SOURCE = "bugsnag_test_dialog";

/** Each does something to be reported at that time, and answers what. */
const scriptTests: Record<string, (stamp: string) => string> = {
  "Handled Error"(timestamp) {
    const error = new Error(`Test handled error @ ${timestamp}`);
    // The call is made whether or not reporting has started; only the answer differs. The stamp is
    // in both the message and the details, so a report can be matched to its click.
    services.bugsnag.notify(error, { source: SOURCE, type: "handled", timestamp });
    return services.bugsnag.started ? `Sent handled error @ ${timestamp}` : NOT_STARTED;
  },
  "Direct Notify"(timestamp) {
    const error = new Error(`Direct Bugsnag.notify @ ${timestamp}`);
    // Goes to `crashKit` directly, past the service that the handled error uses, which lets the
    // two paths be compared.
    crashKit.notify(error, { timestamp, source: SOURCE, type: "direct" }, "test");
    return services.bugsnag.started ? `Sent direct notify @ ${timestamp}` : NOT_STARTED;
  },
  "Unhandled Exception"(timestamp) {
    // The throw has to happen in a timer, outside the click handler. Thrown directly, it would end
    // this function before the status text is returned.
    setTimeout(() => {
      throw new Error(`Test unhandled exception @ ${timestamp}`);
    });
    return `Throwing unhandled exception @ ${timestamp}...`;
  },
  "Promise Rejection"(timestamp) {
    // Left without a handler on purpose: a `catch` here would make it a handled rejection, and
    // there would be nothing to test.
    Promise.reject(new Error(`Test promise rejection @ ${timestamp}`));
    return `Fired promise rejection @ ${timestamp}`;
  },
};

type Say = (status: string) => void;

/** The last two end the app. */
const nativeTests: Record<string, (test: CrashTest, say: Say) => Promise<void>> = {
  async "SDK Status"(test, say) {
    say(describeStatus(await test.checkStatus()));
  },
  async "Native Notify"(test, say) {
    // Taken once before the call, so the report and the status line carry the same time.
    const timestamp = now();
    const { sent, reason } = await test.sendNativeNotify({ timestamp });
    say(sent ? `Native notify sent @ ${timestamp}` : `Native notify FAILED: ${reason}`);
  },
  "Fatal Error"(test, say) {
    // Said before the call because the app is about to end. A message placed after it might never
    // be seen.
    say("Triggering fatalError crash...");
    return test.triggerFatalError();
  },
  NSException(test, say) {
    say("Triggering NSException crash...");
    return test.triggerNSException();
  },
};

export function BugsnagTestDialog({ open }: ToolProps) {
  // The starting text is chosen when the dialog mounts. After that, the line changes only through
  // `say`.
  const status = useSignal(services.bugsnag.started ? "Ready" : NOT_STARTED);
  // Shared by both sections. A native test that rejects also ends up here, as "Plugin error: ...",
  // so the rejection isn't left unhandled.
  const say = (text: string) => {
    status.value = text;
  };
  return (
    <Dialog open={open} title="Bugsnag Test">
      <Output>{status}</Output>
      <Section title="JavaScript Layer">
        <Buttons>
          {Object.entries(scriptTests).map(([label, test]) => (
            <Button key={label} size="small" onClick={() => say(test(now()))}>
              {label}
            </Button>
          ))}
        </Buttons>
      </Section>
      {crashTest && (
        <Section title="Native Layer">
          <Buttons>
            {Object.entries(nativeTests).map(([label, test]) => (
              <Button
                key={label}
                size="small"
                look="delete"
                onClick={() => test(crashTest!, say).catch((error) => say(`Plugin error: ${error}`))}
              >
                {label}
              </Button>
            ))}
          </Buttons>
          <p>Crash buttons kill the app. Bugsnag sends the report on next launch.</p>
        </Section>
      )}
    </Dialog>
  );
}

/** "2026-01-31 09:05:00" */
const now = () => new Date(runtime.now()).toISOString().replace("T", " ").slice(0, 19);

/**
 * The crash fields are added only if the native side has started; otherwise the line has just two
 * parts, "isStarted: false" and the platform.
 */
function describeStatus(status: CrashStatus): string {
  const parts = [`isStarted: ${status.isStarted}`, `platform: ${status.platform}`];
  if (status.isStarted) {
    parts.push(
      `lastCrash: ${status.lastRunCrashed}`,
      `crashDuringLaunch: ${status.lastRunCrashedDuringLaunch}`,
      `consecutiveCrashes: ${status.consecutiveLaunchCrashes}`,
    );
    // A missing or empty context is left out, so the line doesn't end in a bare label.
    if (status.context) parts.push(`context: ${status.context}`);
  }
  return parts.join(" | ");
}
