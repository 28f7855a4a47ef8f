/*
 * Reads a build's number, versions and build date from a settings file, and words the version with
 * its age for display. `init` fills the fields; until then, and for keys the file lacks, they hold
 * 0, "unknown" or null. `versionText` goes by `builtOn` alone when it chooses between the bare
 * version and the long form.
 */
import { runtime } from "../../platform/runtime";
import { once } from "../once";
import { loadSettings, readInteger, readText } from "./settingsFile";

declare module "../services" {
  interface Services {
    environment: Environment;
  }
}

/** Which build this is. */
export class Environment {
  appId = 0;
  version = "unknown";
  ecVersion = "unknown";
  builtOn: Date | null = null;
  initialized = false;

  readonly init = once(() => this.load());

  private async load(): Promise<void> {
    const settings = await loadSettings("/environment.txt", "Environment");
    this.appId = readInteger(settings, "APP_ID");
    this.version = readText(settings, "VERSION", "unknown");
    this.ecVersion = readText(settings, "EC_VERSION", "unknown");
    // A missing or unreadable date makes an Invalid Date, whose time is NaN. Null is kept instead,
    // so that `versionText` has a single case to check.
    const builtOn = new Date(readText(settings, "BUILT_ON"));
    this.builtOn = Number.isNaN(builtOn.getTime()) ? null : builtOn;
    this.initialized = true;
  }

  get versionText(): string {
    if (!this.builtOn) return this.version;
    const date = this.builtOn.toLocaleString(undefined, {
      month: "short",
      day: "numeric",
      hour: "numeric",
      minute: "2-digit",
    });
    return `${this.version} - Built ${date} (${formatTimeAgo(this.builtOn)} Ago)`;
  }
}

function formatTimeAgo(date: Date): string {
  // Each unit is rounded down from the one before: 90 seconds are 1 minute, 49 hours are 2 days.
  const seconds = Math.floor((runtime.now() - date.getTime()) / 1000);
  if (seconds < 60) return `${seconds} Seconds`;
  const minutes = Math.floor(seconds / 60);
  if (minutes < 60) return counted(minutes, "Minute");
  const hours = Math.floor(minutes / 60);
  return hours < 24 ? counted(hours, "Hour") : counted(Math.floor(hours / 24), "Day");
}

const counted = (count: number, unit: string) => `${count} ${unit}${count === 1 ? "" : "s"}`;
