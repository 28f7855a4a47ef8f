import { computed, effect } from "@preact/signals";
import { Log } from "../../core/log";
import { isProvided, services } from "../../core/services";
import {
  type Attribution,
  attributionKit,
  type DeviceIdKind,
  type EventRevenue,
} from "../../platform/attributionKit";
import { device } from "../../platform/device";
import { gameState } from "../../simulation/gameState";
import { setPlayerFlag } from "../../simulation/setPlayerFlag";
import { areAnalyticsAllowed, isAdPersonalizationAllowed, reportIfAllowed } from "../consent/privacyChoices";
import { AdjustEventTokensAndroid, AdjustEventTokensIos } from "./eventTokens";

declare module "../../simulation/outside" {
  interface Attribution extends AdjustManager {}
}

/** Networks that pay people for playing: any of these texts inside a network's name tells one. */
const incentivizedNetworks =
  "RA,AA,Adjoe,Almedia,AppSamurai,AS,Benjamin,Bidease,CC,Copper,Cop,Exmox,exmox,Fluent,GL,BF,BlindFerret,KK,KC," +
  "MAF,Mistplay,Pogo,PI,Prodege,prodege,Prograd,Revu,SC,Tapjoy,taurusx,Taurusx,TA,TP,Vybs,Greatplay,GREATPLAY," +
  "MF,Snakzy";

/** Tells the attribution service of the player's milestones, if they allow it, and learns from it who brought them. */
export class AdjustManager {
  private readonly tokens = device.platform === "ios" ? AdjustEventTokensIos : AdjustEventTokensAndroid;
  private incentivized?: boolean;
  private sharing?: boolean;
  /** The start goes on while the player makes their choice. What happens meanwhile is told after it. */
  private readonly early: (() => void)[] = [];
  initialized = false;
  /** Nothing is sent before, nor in a browser. */
  available = false;
  adId = "Unknown";
  installCampaign = "";
  installNetwork = "";

  /** The kit starts when the player agrees, and is off whenever they don't. */
  init(iosToken: string, androidToken: string): void {
    const appToken = device.platform === "ios" ? iosToken : androidToken;
    this.initialized = true;
    if (!attributionKit.isAvailable()) {
      Log.Info("[AdjustManager] native plugin not available — skipping init");
      return;
    }
    if (!appToken) {
      Log.Warn("[AdjustManager] no Adjust app token configured — skipping init");
      return;
    }
    const isAllowed = computed(areAnalyticsAllowed);
    effect(() => {
      if (isAllowed.value && !this.available) this.start(appToken);
      this.tell(() => attributionKit.setEnabled(isAllowed.value));
      // It heard nothing while it was off.
      if (isAllowed.value) this.tellOfSharing();
    });
    for (const report of this.early.splice(0)) report();
  }

  private afterChoice(report: () => void): void {
    if (this.initialized) report();
    else this.early.push(report);
  }

  private start(appToken: string): void {
    try {
      attributionKit.start(appToken, (attribution) => this.onAttribution(attribution));
    } catch (error) {
      Log.Warn(`[AdjustManager] the kit did not start: ${error}`);
      return;
    }
    this.available = true;
    this.getAdjustId().then((id) => {
      if (id) this.adId = id;
    });
    Log.Info(`[AdjustManager] initialized — env=production, platform=${device.platform}`);
    this.trackEvent("load_start");
  }

  private onAttribution({ network, campaign }: Attribution): void {
    Log.Info("[AdjustManager] attribution changed");
    Log.Info(`[AdjustManager] network=${network ?? ""} campaign=${campaign ?? ""}`);
    this.installNetwork = network ?? "";
    this.installCampaign = campaign ?? "";
    this.incentivized = undefined;
  }

  /** Whether the player came through a network that pays people for playing. */
  get isIncentivized(): boolean {
    if (!this.installNetwork) return false;
    this.incentivized ??= readIncentivizedNetworks()
      .split(",")
      .some((fragment) => fragment && this.installNetwork.includes(fragment));
    return this.incentivized;
  }

  /** The attribution service's own id for this device. This and the other ids are empty where there is none. */
  getAdjustId(): Promise<string> {
    return this.getId("attributionId");
  }

  getIdfa(): Promise<string> {
    return this.getAdvertisingId("idfa");
  }

  getIdfv(): Promise<string> {
    return this.getAdvertisingId("idfv");
  }

  getGoogleAdId(): Promise<string> {
    return this.getAdvertisingId("googleAdId");
  }

  /** A player who wants no personalized ads keeps them to themselves. */
  private async getAdvertisingId(kind: DeviceIdKind): Promise<string> {
    await services.preferences.init();
    return isAdPersonalizationAllowed() ? this.getId(kind) : "";
  }

  private async getId(kind: DeviceIdKind): Promise<string> {
    if (!this.available) return "";
    return attributionKit.getId(kind).catch(() => "");
  }

  resolveToken(event: string): string | undefined {
    return this.tokens[event];
  }

  trackEvent(event: string): void {
    this.afterChoice(() => this.send(event));
  }

  /** Only the first time in the life of a player. */
  trackEventOnce(event: string): void {
    this.afterChoice(() => {
      if (!this.available || !gameState.isPlayerLoaded || !areAnalyticsAllowed()) return;
      const flag = `Adjust_${event}`;
      if (gameState.player.checkFlag(flag)) return;
      setPlayerFlag(flag);
      this.send(event);
    });
  }

  trackRevenue(event: string, amount: number, currency: string, transactionId: string): void {
    this.afterChoice(() => this.send(event, { amount, currency, transactionId }));
  }

  private send(event: string, revenue?: EventRevenue): void {
    if (!this.available) return;
    const token = this.resolveToken(event);
    if (token) reportIfAllowed(() => this.tell(() => attributionKit.trackEvent(token, revenue)));
    else if (token === undefined) Log.Warn(`[AdjustManager] unknown event name: ${event}`);
  }

  /** Said in both directions, for the service remembers an earlier refusal. */
  configureThirdPartySharing(allowed: boolean): void {
    this.sharing = allowed;
    this.tellOfSharing();
  }

  private tellOfSharing(): void {
    const { sharing } = this;
    if (sharing === undefined) return;
    this.tell(() => {
      attributionKit.setPartnerSharing(sharing);
      Log.Info(`[AdjustManager] trackThirdPartySharing — enabled=${sharing}`);
    });
  }

  trackAdRevenue(network: string, unit: string, placement: string, dollars: number): void {
    const revenue = { network, unit, placement, dollars };
    reportIfAllowed(() => this.tell(() => attributionKit.trackAdRevenue(revenue)));
  }

  /** Commands report from their midst, so a kit that fails must not stop them. */
  private tell(report: () => void): void {
    if (!this.available) return;
    try {
      report();
    } catch (error) {
      Log.Warn(`[AdjustManager] the kit failed: ${error}`);
    }
  }
}

const readIncentivizedNetworks = () =>
  (isProvided("remoteConfig") && services.remoteConfig.getString("incent_networks")) || incentivizedNetworks;
