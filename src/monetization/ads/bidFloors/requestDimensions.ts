/*
 * Gathers what is known about the player, the session and the device into the flat set of fields
 * that starts both kinds of request in `RtbfManager`. It reads the present state on each call and
 * changes nothing, and the caller adds its own fields after these.
 */
import { services } from "../../../core/services";
import { DAY_MS } from "../../../core/timeUnits";
import { device } from "../../../platform/device";
import { network } from "../../../platform/network";
import { runtime } from "../../../platform/runtime";
import { getDeviceInfo } from "../../../simulation/deviceInfo";
import { gameState } from "../../../simulation/gameState";
import type { BidAdFormat } from "./bidFloorHistory";

/**
 * Keys are in lower case because the connection type is lowered before the lookup, so "WiFi" gives
 * 1. A type not listed here is sent as 0.
 */
const connectivityTypes: Record<string, number | undefined> = { wifi: 1, ethernet: 1, cellular: 2 };

/** Who asks for an ad, and with what: every request to the bid-floor service begins so. */
export function describeRequest(isHigh: boolean, format: BidAdFormat, impressionsThisSession: number) {
  const { player } = gameState;
  const { userAccount, adjust, discovery, gameConstants } = services;
  // May be missing. Unknown measures then go out as null, which keeps them apart from a real 0,
  // and the model falls back to the user agent.
  const phone = getDeviceInfo();
  // Negative when the device's clock is behind the install date, which is why the days are held at
  // 0 or more below. Only full days count: 36 hours give 1.
  const installedMs = runtime.now() - player.installDate.getTime();
  return {
    game_session_token: userAccount.gameSessionToken ?? "",
    user_session_token: userAccount.userSessionToken ?? "",
    is_high_request: Number(isHigh),
    ad_format: format,
    genre: gameConstants.genre,
    impressions_this_session: impressionsThisSession,
    total_iap_revenue: player.totalLifetimeIapSpendDollars,
    days_since_install: Math.max(0, Math.floor(installedMs / DAY_MS)),
    session_number: player.proto.playerHistory?.sessionCount ?? 0,
    ua_network: adjust.installNetwork || adjust.installCampaign,
    platform: device.platform,
    device_model: phone?.model || device.userAgent,
    country_code: discovery.geoIp?.countryIso || discovery.geoIp?.country || "",
    connectivity_type: connectivityTypes[network.peek().connectionType.toLowerCase()] ?? 0,
    manufacturer: phone?.manufacturer ?? "",
    ram_mb: phone?.ramMB ?? null,
    cpu_model: phone?.cpuModel ?? "",
    cpu_cores: phone?.cpuCores ?? null,
    cpu_freq_mhz: phone?.cpuFreqMhz ?? null,
    screen_width_px: phone?.screenWidthPx ?? null,
    screen_height_px: phone?.screenHeightPx ?? null,
    screen_dpi: phone?.screenDpi ?? null,
  };
}
