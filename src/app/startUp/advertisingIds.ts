import { Log } from "../../core/log";
import { services } from "../../core/services";
import { StatsUserProp } from "../../core/stats/stats";
import { setAmplitudeAdvertisingIds } from "../../monetization/analytics/amplitudeAnalyticsProvider";
import { CanRequestAdsState } from "../../monetization/consent/complianceManager";
import { idfaStatusToInt, type TrackingStatus } from "../../monetization/consent/idfaManager";
import { device } from "../../platform/device";
import { gameState } from "../../simulation/gameState";
import { setPlayerFlag } from "../../simulation/setPlayerFlag";

/** What iOS gives in place of an id while it allows no tracking. */
const ZERO_IDFA = "00000000-0000-0000-0000-000000000000";

/**
 * Asks iOS players about tracking. Analytics and the account are told of the ids that may be used, with nobody waiting:
 * a phone may look long for one.
 */
export async function initAdvertisingIds(): Promise<void> {
  attempt("captureConsentFreeAdvertisingIds", captureConsentFreeAdvertisingIds);
  const status = await services.idfa.init();
  Log.Info(`[ServiceLocator] IdfaManager initialized — status=${status}`);
  const flag = idfaStatusToInt(status);
  // Each command that changes nothing would cost the start a save.
  if (gameState.player.proto.flags.att_status !== flag) setPlayerFlag("att_status", flag);
  if (services.analyticsReady) services.analytics.setPlayerProperty(StatsUserProp.att_status, status);
  attempt("bindAdvertisingId", () => bindAdvertisingId(status));
  attempt("bindAdjustId", bindAdjustId);
  attempt("captureIdfaForAmplitude", () => captureIdfaForAmplitude(status));
}

const adIdSharingAllowed = () => services.compliance.canRequestAdsImmediate() === CanRequestAdsState.True;

/** The ids for which no tracking question is asked. */
async function captureConsentFreeAdvertisingIds(): Promise<void> {
  if (!adIdSharingAllowed()) {
    Log.Info("[Idfa] ad-id sharing not consented — skipping Amplitude advertising-id capture");
  } else if (device.platform === "ios") {
    setAmplitudeAdvertisingIds({ idfv: await services.adjust.getIdfv() });
  } else if (device.platform === "android") {
    setAmplitudeAdvertisingIds({ adid: await services.adjust.getGoogleAdId() });
  }
}

async function captureIdfaForAmplitude(status: TrackingStatus): Promise<void> {
  if (adIdSharingAllowed()) setAmplitudeAdvertisingIds({ idfa: await getIdfa(status) });
}

async function bindAdvertisingId(status: TrackingStatus): Promise<void> {
  const id = device.platform === "android" ? await services.adjust.getGoogleAdId() : await getIdfa(status);
  if (!id) return;
  const { successful, errorCode } = await services.userAccount.bindAdvertisingId(id);
  if (successful) Log.Info(`[Idfa] advertising id bound (${device.platform})`);
  else Log.Warn(`[Idfa] bindAdvertisingId failed — errorCode=${errorCode}`);
}

/** Once for each player. */
async function bindAdjustId(): Promise<void> {
  const { player } = gameState;
  const id = player.checkFlag("adid_logged") ? "" : await services.adjust.getAdjustId();
  if (!id) return;
  const { successful, errorCode } = await services.userAccount.bindAdjustId(id);
  if (!successful) return Log.Warn(`[Idfa] bindAdjustId failed — errorCode=${errorCode}`);
  setPlayerFlag("adid_logged");
  Log.Info("[Idfa] adjust id bound");
}

/** Empty unless the player allowed it. */
async function getIdfa(status: TrackingStatus): Promise<string> {
  const id = device.platform === "ios" && status === "authorized" ? await services.adjust.getIdfa() : "";
  return id === ZERO_IDFA ? "" : id;
}

async function attempt(what: string, work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    Log.Warn(`[Idfa] ${what} threw: ${error}`);
  }
}
