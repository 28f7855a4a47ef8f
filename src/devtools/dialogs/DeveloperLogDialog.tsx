/*
 * Shows the log entries held in memory, with buttons to clear them or copy them as text. The
 * entries are taken into a signal once on mount, and list, count and copying all work from that
 * snapshot. `copied` holds a brief message about the last copy, which a timer removes.
 */
import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { Log, type LogEntry, LogLevel } from "../../core/log";
import { clipboard } from "../../platform/clipboard";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import type { ToolProps } from "../kit";
import styles from "./DeveloperLogDialog.module.css";

const COPIED_MS = 2000;

const colors = {
  [LogLevel.Info]: "#3b82f6",
  [LogLevel.Warn]: "#f59e0b",
  [LogLevel.Error]: "#ef4444",
  [LogLevel.Fatal]: "#dc2626",
};

/** The newest first. What is logged from now on is for the next opening. */
export function DeveloperLogDialog({ open }: ToolProps) {
  const entries = useSignal<LogEntry[]>([]);
  const copied = useSignal("");
  useEffect(() => {
    entries.value = Log.getMemoryLogs().reverse();
  }, []);
  // Runs again when the message changes: the cleanup stops the old timer and a new one starts. The
  // message is therefore gone about two seconds after it appears, and no timer outlives the
  // dialog.
  useEffect(() => {
    const timer = setTimeout(() => {
      copied.value = "";
    }, COPIED_MS);
    return () => clearTimeout(timer);
  }, [copied.value]);

  // The dialog has its own snapshot, so the log's memory and the list on screen must both be
  // emptied.
  const clear = () => {
    Log.clearMemoryLogs();
    entries.value = [];
    copied.value = "";
  };
  const copy = async () => {
    // Uses the raw time stamp instead of the shortened one on screen, so the copied text keeps the
    // date too.
    const lines = entries.value.map(
      ({ timestamp, level, message }) => `[${timestamp}] [${level}] ${message}`,
    );
    // Success and failure both become a message, so a refused clipboard doesn't turn into an
    // unhandled rejection.
    copied.value = await clipboard.write(lines.join("\n")).then(
      () => "Copied!",
      () => "Failed to copy",
    );
  };
  return (
    <Dialog
      open={open}
      title="Logs"
      footer={
        <div class={styles.footer}>
          <p role="status">
            {entries.value.length} entries {copied}
          </p>
          <Button size="small" onClick={clear}>
            Clear
          </Button>
          <Button size="small" look="primary" onClick={copy}>
            Copy
          </Button>
        </div>
      }
    >
      {entries.value.length === 0 && <p>No log entries yet.</p>}
      <ol class={styles.entries}>
        {entries.value.map(({ timestamp, level, message }, index) => (
          <li key={index}>
            <time>{formatLogTime(timestamp)}</time> <b style={{ color: colors[level] }}>{level}</b> {message}
          </li>
        ))}
      </ol>
    </Dialog>
  );
}

/** "09:05:00.123" on the device's own clock. */
function formatLogTime(timestamp: string): string {
  const time = new Date(timestamp);
  const parts = [time.getHours(), time.getMinutes(), time.getSeconds()];
  // Three digits, unlike the two of the other parts: 7 ms must read ".007", since ".7" would look
  // like 700.
  const milliseconds = String(time.getMilliseconds()).padStart(3, "0");
  return `${parts.map((part) => String(part).padStart(2, "0")).join(":")}.${milliseconds}`;
}
