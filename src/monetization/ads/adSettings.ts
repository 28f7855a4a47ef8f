/*
 * Turns the ad configuration from JSON into an on/off flag, a mediation key and groups of
 * placements for the platform the game runs on. The text from discovery is tried first and the
 * file served with the app second, and both go through the same parser. Text that can't be parsed
 * gives null, so the caller has to treat null as having no settings.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { device } from "../../platform/device";
import { runtime } from "../../platform/runtime";
import { TAG } from "./adLog";

export interface AdPlacement {
  adUnitId: string;
  /** The name of its group, by which the game asks for it. */
  friendlyName: string;
  /** The name by which it is counted. */
  statsName: string;
  enabled: boolean;
  tier: string;
}

interface AdSettings {
  enabled: boolean;
  mediationKey: string;
  /** By group. */
  placements: Map<string, AdPlacement[]>;
}

interface PlacementDocument {
  PlacementName?: unknown;
  PlacementStatsName?: unknown;
  Enabled?: unknown;
  Tier?: unknown;
}

interface SettingsDocument {
  Enabled?: unknown;
  MediationKey?: unknown;
  Placements?: Record<string, PlacementDocument | PlacementDocument[]>;
}

/** The backend's settings of today, or else those that travel with the app. */
export async function resolveSettings(): Promise<AdSettings | null> {
  const { adsPlatformConfig } = services.discovery;
  if (adsPlatformConfig) {
    const settings = parsePlatformSettings(adsPlatformConfig);
    if (settings) return settings;
    Log.Warn(`${TAG} discovery adsPlatformConfig present but could not parse`);
  }
  const baked = await readBakedSettings();
  // A failed request and a status that isn't ok both arrive here as an empty string, which skips
  // the parser and its warning.
  const settings = baked ? parsePlatformSettings(baked) : null;
  if (settings) Log.Info(`${TAG} using baked ad_configuration.json`);
  return settings;
}

async function readBakedSettings(): Promise<string> {
  try {
    const answer = await runtime.fetch("/ad_configuration.json");
    return answer.ok ? await answer.text() : "";
  } catch {
    return "";
  }
}

export function parsePlatformSettings(text: string): AdSettings | null {
  try {
    const document = JSON.parse(text);
    // The platform sections may sit under "applovin" or directly at the top.
    const platforms = document.applovin ?? document;
    // Every platform other than "ios" reads the Android section.
    const section: SettingsDocument | undefined = platforms[device.platform === "ios" ? "iOS" : "Android"];
    if (!section) return null;
    const placements = readPlacements(section.Placements ?? {});
    // Truthiness is enough here, whereas a single placement is enabled by a real true alone.
    const enabled = Boolean(section.Enabled);
    const mediationKey = textOf(section.MediationKey);
    // The log tells whether there is a key, but not the key itself.
    const key = mediationKey ? "***" : "(empty)";
    Log.Info(`${TAG} parsed ${placements.size} placement groups — enabled=${enabled} key=${key}`);
    return { enabled, mediationKey, placements };
  } catch {
    Log.Warn(`${TAG} failed to parse ad platform config JSON`);
    return null;
  }
}

/**
 * Null and undefined give the fallback and the rest is converted: 12 becomes "12", and an empty
 * string stays empty.
 */
const textOf = (value: unknown, absent = "") => String(value ?? absent);

function readPlacements(groups: NonNullable<SettingsDocument["Placements"]>): Map<string, AdPlacement[]> {
  const placements = new Map<string, AdPlacement[]>();
  for (const [friendlyName, group] of Object.entries(groups)) {
    // A group may be one record or an array of them; wrapping and flattening makes an array of
    // both. A record without a PlacementName has no ad unit id and is dropped.
    const records = [group].flat().filter(({ PlacementName }) => PlacementName);
    // A group with no record left stays out of the map, so it looks the same as a name that was
    // never configured.
    if (records.length === 0) continue;
    placements.set(
      friendlyName,
      records.map(({ PlacementName, PlacementStatsName, Enabled, Tier }) => ({
        adUnitId: textOf(PlacementName),
        friendlyName,
        statsName: textOf(PlacementStatsName, friendlyName),
        enabled: Enabled === true,
        tier: textOf(Tier),
      })),
    );
  }
  return placements;
}
