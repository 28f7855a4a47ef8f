/*
 * Parses and compares versions number by number. Text that can't be parsed gives a warning and an
 * invalid 0.0.0 instead of an exception, so callers that must tell the two apart check isValid.
 */
import { Log } from "./log";

/** A version of three numbers, such as 1.0.107. An invalid one compares as 0.0.0. */
export class ApplicationVersion {
  constructor(
    readonly major: number,
    readonly minor: number,
    readonly build: number,
    readonly isValid: boolean,
  ) {}

  static parse(text: string | null | undefined): ApplicationVersion {
    if (!text) return invalid("empty version string");
    const parts = text.split(".");
    if (parts.length < 3) return invalid(`expected 3 parts, got ${parts.length}: "${text}"`);
    // parseInt stops at the first non-digit, so "107-beta" counts as 107. Parts after the third
    // are ignored.
    const [major, minor, build] = parts.map((part) => Number.parseInt(part, 10)) as [number, number, number];
    if ([major, minor, build].some(Number.isNaN)) return invalid(`non-numeric component in "${text}"`);
    return new ApplicationVersion(major, minor, build, true);
  }

  toVersionString(): string {
    return `${this.major}.${this.minor}.${this.build}`;
  }

  toString(): string {
    return this.toVersionString();
  }

  isAtLeast(other: ApplicationVersion): boolean {
    return compare(this, other) >= 0;
  }

  isAfter(other: ApplicationVersion): boolean {
    return compare(this, other) > 0;
  }

  isExactly(other: ApplicationVersion): boolean {
    return compare(this, other) === 0;
  }
}

function invalid(reason: string): ApplicationVersion {
  Log.Warn(`[ApplicationVersion] ${reason}`);
  return new ApplicationVersion(0, 0, 0, false);
}

/**
 * The first difference that isn't zero decides: 1.1.0 is after 1.0.100, for the minor numbers
 * differ before the builds are looked at.
 */
const compare = (a: ApplicationVersion, b: ApplicationVersion) =>
  a.major - b.major || a.minor - b.minor || a.build - b.build;
