/*
 * Turns the state of ad units and the events of the ad kit into short texts of several lines. Both
 * kinds explain error codes through the same table.
 */
import type { AdMediationManager } from "../monetization/ads/adMediationManager";
import type { AdEvent } from "../platform/adKit";

/** What the ad network's kit means by its numbers. */
const errorMeanings: Record<number, string> = {
  1: "Unspecified",
  204: "No fill (no ad available)",
  5001: "No network connectivity",
  5201: "Timed out",
  5603: "Invalid/disabled ad unit or package mismatch",
  5604: "Fullscreen ad already loading",
  5701: "SDK disabled",
  5703: "Unspecified SDK error",
};

/**
 * The sign and type of the code don't matter: -5201 and "5201" both give "Timed out". A code that
 * isn't listed is shown as it came.
 */
const explainError = (code: number | string): string =>
  errorMeanings[Math.abs(Number(code))] ?? `Unknown (${code})`;

type AdUnitStatus = ReturnType<AdMediationManager["getAdUnitStatuses"]>[number];

/** Times are device time in milliseconds. */
export function describeAdUnit(status: AdUnitStatus, now: number): string {
  const { adUnitId, friendlyName, loadAttempts, lastError, lastErrorTime, nextRetryAt, loaded, cpm } = status;
  // A loaded ad outranks an earlier error, which is still listed on the second line.
  const icon = loaded ? "✅" : lastError ? "❌" : "⏳";
  const price = loaded && cpm !== undefined ? ` — $${cpm.toFixed(2)} eCPM` : "";
  const parts = [`loads: ${loadAttempts}`];
  if (lastError) {
    const age = lastErrorTime === undefined ? "" : ` ${formatAge(now - lastErrorTime)}`;
    parts.push(`err ${lastError} (${explainError(lastError)})${age}`);
  }
  if (nextRetryAt !== undefined) {
    // Rounded up, so 1200 ms shows as 2s; a moment already past shows as 0s.
    parts.push(`retry in ${Math.max(0, Math.ceil((nextRetryAt - now) / 1000))}s`);
  }
  return [`${icon} ${friendlyName}${price}`, `   ${parts.join(" · ")}`, `   ${adUnitId}`].join("\n");
}

function formatAge(ms: number): string {
  const seconds = Math.floor(ms / 1000);
  // 59,999 ms gives "59s ago" and 125,000 ms "2m5s ago". Minutes run on past 60.
  return seconds < 60 ? `${seconds}s ago` : `${Math.floor(seconds / 60)}m${seconds % 60}s ago`;
}

/** `name` as the kit sends it: "OnInterstitialLoadedEvent". */
export function describeAdEvent(name: string, { adUnitId, errorCode, networkName }: AdEvent): string {
  // Absent parts are dropped, so they leave no blank lines.
  return [
    name.replace(/^On|Event$/g, ""),
    adUnitId,
    errorCode && `error ${errorCode} (${explainError(errorCode)})`,
    networkName && `network: ${networkName}`,
  ]
    .filter(Boolean)
    .join("\n");
}
