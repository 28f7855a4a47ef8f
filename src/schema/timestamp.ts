import type { Timestamp } from "@bufbuild/protobuf/wkt";

export const timestampType = "google.protobuf.Timestamp";

export function timestampFromMs(ms: number): Timestamp {
  const seconds = Math.floor(ms / 1000);
  return {
    $typeName: timestampType,
    seconds: BigInt(seconds),
    nanos: Math.floor(ms - seconds * 1000) * 1_000_000,
  };
}

/** Whole milliseconds since 1970; 0 for a timestamp that was never set. */
export function timestampToMs(timestamp: Timestamp | undefined): number {
  if (!timestamp) return 0;
  return Number(timestamp.seconds) * 1000 + Math.floor(timestamp.nanos / 1_000_000);
}

/** UTC, with milliseconds, or with as many digits as the nanoseconds need. */
export function timestampToRfc3339(timestamp: Timestamp): string {
  const text = new Date(timestampToMs(timestamp)).toISOString();
  if (timestamp.nanos % 1_000_000 === 0) return text;
  const fraction = String(timestamp.nanos).padStart(9, "0").replace(/0+$/, "");
  return text.replace(/\d{3}Z$/, `${fraction}Z`);
}

export function rfc3339ToTimestamp(text: string): Timestamp {
  const timestamp = timestampFromMs(Date.parse(text));
  // A date keeps milliseconds only.
  const fraction = /\.(\d+)Z$/i.exec(text)?.[1];
  if (fraction) timestamp.nanos = Number(fraction.padEnd(9, "0").slice(0, 9));
  return timestamp;
}
