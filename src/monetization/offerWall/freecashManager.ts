/*
 * Leads a new player to a partner's sign-up page and pays a reward when they come back. A click on
 * the offer moves the player's status flag from 0 to 1 before the link opens, and the check on
 * return pays only at 1 and then moves it to 2. A second flag remembers whether the click came
 * from the shop, which decides between two rewards. Nothing else links the two halves, so the
 * flags must be set before the player leaves the game.
 */
import { Log } from "../../core/log";
import { shared } from "../../core/once";
import { services } from "../../core/services";
import { buildSettings, withScheme } from "../../core/settings/buildSettings";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { DAY_MS } from "../../core/timeUnits";
import { device } from "../../platform/device";
import { inAppBrowser } from "../../platform/inAppBrowser";
import { KnownETs } from "../../schema/knownTemplates";
import { createRewardGrantsCommand } from "../../simulation/commands";
import { ExperimentNames } from "../../simulation/experiments/experimentNames";
import { gameState } from "../../simulation/gameState";
import { setPlayerFlag } from "../../simulation/setPlayerFlag";
import { isAdPersonalizationAllowed } from "../consent/privacyChoices";
import { showGenericRewardsDialog } from "../dialogRequests";

declare module "../../core/services" {
  interface Services {
    freecash: FreecashManager;
  }
}

const KS_DISABLE_FREECASH = "KS_DISABLE_FREECASH";
const FLAG_STATUS = "freecash_status";
const FLAG_FROM_SHOP = "freecash_fromshop";
const STATUS_CLICKED = 1;
const STATUS_COMPLETE = 2;
const DEBT = "freecash_reward";
const MAX_DAYS_SINCE_INSTALL = 2;

const TAG = "[FreecashManager]";

/**
 * Leads new players to a partner who pays them for playing games. The partner learns of a player only through the
 * link; the game takes whoever comes back from it for signed up.
 */
export class FreecashManager {
  isEligible(): boolean {
    const blocked = (reason: string) => {
      Log.Info(`${TAG} blocked: ${reason}`);
      return false;
    };
    if (services.remoteConfig.getBool(KS_DISABLE_FREECASH)) return blocked("kill switch active");
    if (services.experiments.getVariant(ExperimentNames.Freecash) <= 0)
      return blocked("experiment variant 0");
    // Clicked (1) and complete (2) both block, so a player who has opened the link once no longer
    // qualifies, paid or not.
    const status = statusOf(FLAG_STATUS);
    if (status > 0) return blocked(`status=${status}`);
    // Fractions of a day count: 36 hours after the install gives 1.5 and passes, while 50 hours is
    // logged as 2.1 and blocked.
    const days = (services.time.nowMs - gameState.player.installDate.getTime()) / DAY_MS;
    return days < MAX_DAYS_SINCE_INSTALL || blocked(`${days.toFixed(1)} days since install`);
  }

  buildSignupUrl(): string {
    const { remoteConfig, gameConstants, userAccount } = services;
    const url = new URL(remoteConfig.getString("freecash_link") || defaultLink());
    const isIos = device.platform === "ios";
    const suffix = isIos ? "ios" : "android";
    const player = `${gameConstants.appId}:${gameState.player.id}`;
    const parameters = {
      utm_campaign: remoteConfig.getString(`freecash_campaign_${suffix}`),
      sub1: remoteConfig.getString(`freecash_sub1_${suffix}`),
      click_id: player,
      account_id: player,
      [isIos ? "idfa" : "gaid"]: isAdPersonalizationAllowed() ? userAccount.deviceId : "",
    };
    // An empty value is skipped, so it neither adds a bare parameter nor wipes one that the
    // configured link already carries. A filled one replaces a parameter of the same name.
    for (const [name, value] of Object.entries(parameters)) if (value) url.searchParams.set(name, value);
    return url.href;
  }

  async beginSignup(fromShop: boolean): Promise<void> {
    // Set before the browser opens, since grantReward does nothing for a player whose status isn't
    // 1.
    setPlayerFlag(FLAG_STATUS, STATUS_CLICKED);
    if (fromShop) setPlayerFlag(FLAG_FROM_SHOP);
    Stats.Count(StatsAction.freecash_sign_up, { [StatsProp.source]: fromShop ? "shop" : "dialog" });
    const url = this.buildSignupUrl();
    Log.Info(`${TAG} opening signup URL: ${url}`);
    await inAppBrowser.open(url);
  }

  /** Whenever the player comes back to the game. */
  readonly checkAndGrantReward = shared(() => this.grantReward());

  private async grantReward(): Promise<void> {
    if (statusOf(FLAG_STATUS) !== STATUS_CLICKED) return;
    Log.Info(`${TAG} status=${STATUS_CLICKED} — granting reward`);
    const tuning = services.content.getTemplateById(KnownETs.GlobalTuning)?.components.globalTuning;
    const reward =
      statusOf(FLAG_FROM_SHOP) === 1 ? tuning?.freecashSignUpShopReward : tuning?.freecashSignUpDialogReward;
    // Without a reward in the tuning there is nothing to pay, and the sign-up completes with no
    // dialog. If the debt isn't paid, the status stays at 1 and the next check tries again.
    const isPaid = !reward || (await services.simulation.payDebt(DEBT, createRewardGrantsCommand([reward])));
    if (!isPaid) return;
    setPlayerFlag(FLAG_STATUS, STATUS_COMPLETE);
    if (reward) await showGenericRewardsDialog(Loc.get("IAP", "freecash_reward_message"), [reward]);
  }
}

const defaultLink = () =>
  `${withScheme(buildSettings.offerWallHost)}/link-account?utm_source=zembrak&utm_medium=offer`;

/**
 * A flag that was never set reads as 0, which is below both statuses.
 */
const statusOf = (flag: string) => gameState.player.proto.flags[flag] ?? 0;
