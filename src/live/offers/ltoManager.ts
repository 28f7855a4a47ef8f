/*
 * Runs limited-time offers for the player: a timer goes through them in display order, starts
 * those that are due and closes those whose time is up or whose requirements no longer hold. The
 * rules come from content templates and the progress from the player's state, which is read anew
 * for each question, while changes go out as commands through send. Two sets keep the timer from
 * repeating itself: offers with a command under way, and offers whose command failed. An offer
 * that ends can start another one. The list is filled by init, so before that no offer is listed
 * or started by the timer.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import type { LimitedTimeOfferComponent, LTOState, PlayerCommand } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { timestampToMs } from "../../schema/timestamp";
import { createMarkLTOCompleteCommand, createStartLTOCommand } from "../../simulation/commands";
import { isFeatureOpen, isOpenNow } from "../../simulation/featureGate";
import { gameState } from "../../simulation/gameState";
import { isWithinCalendarWindow } from "./calendarWindow";
import { resolveOriginalPrice } from "./originalPrice";

/**
 * Extends only the type of services; nothing is registered at run time here.
 */
declare module "../../core/services" {
  interface Services {
    lto: LTOManager;
  }
}

const UPDATE_INTERVAL_MS = 500;

/** A running offer, as screens show it. */
export interface LimitedTimeOffer {
  etid: number;
  templateName: string;
  ltoComponent: LimitedTimeOfferComponent;
  state: LTOState;
  /** Which pictures the offer's screens take. */
  skinKey: string;
  expiresOn: Date;
  iapEtid: number;
  bgColor1: string;
  bgColor2: string;
  borderColor: string;
  /** Empty when nobody knows what it costs at other times. */
  originalPriceLabel: string;
}

interface Offer {
  etid: number;
  templateName: string;
  lto: LimitedTimeOfferComponent;
}

/** Starts the offers that are due, and ends them when their time is up. */
export class LTOManager {
  /** In the order in which they are shown. */
  private offers: Offer[] = [];
  private updateTimer?: ReturnType<typeof setInterval>;
  /** Offers with a command on its way. */
  private readonly pending = new Set<number>();
  /** Offers whose command was refused: they are left alone until the game starts anew. */
  private readonly refused = new Set<number>();

  async init(): Promise<void> {
    // A second call does nothing while the timer runs, so there are no two intervals sending the
    // same commands.
    if (this.updateTimer) return;
    // Tagged templates without an lto component are dropped. Sorting is stable, so offers of equal
    // priority keep the order in which the content lists them.
    this.offers = services.content
      .getTemplatesByTag("lto")
      .flatMap(({ entityTemplateId: templateName, components: { lto }, proto }) =>
        lto ? [{ etid: proto.entityTemplateId, templateName, lto }] : [],
      )
      .sort((a, b) => a.lto.displayPriority - b.lto.displayPriority);
    this.updateTimer = setInterval(() => this.update(), UPDATE_INTERVAL_MS);
    // The interval first fires after 500 ms; this call lets due offers start right away.
    this.update();
    Log.Info(`[LTOManager] initialized — ${this.offers.length} LTO templates loaded`);
  }

  destroy(): void {
    clearInterval(this.updateTimer);
    // Cleared so that init can run again. Both sets stay as they are, so a refused offer remains
    // refused for this manager.
    this.updateTimer = undefined;
  }

  get isEnabled(): boolean {
    return isFeatureOpen(KnownETs.FeatureLto, "checkUnlock");
  }

  getActiveLtos(): LimitedTimeOffer[] {
    return this.isEnabled ? this.offers.filter(({ etid }) => this.isLtoActive(etid)).map(view) : [];
  }

  getActiveLtosForShop(): LimitedTimeOffer[] {
    return this.getActiveLtos();
  }

  getActiveLtoForPill(): LimitedTimeOffer | undefined {
    // Takes the offer with the lowest displayPriority among the running ones, or undefined when
    // none runs.
    return this.getActiveLtos()[0];
  }

  isLtoActive(etid: number): boolean {
    // Goes by the clock as well as the mark: an offer whose time is up stops being active at once,
    // even while the command that marks it finished is still on its way.
    const state = stateOf(etid);
    return state !== undefined && !state.markedFinished && !isNowExpired(state);
  }

  canStartLto(etid: number): boolean {
    // An id without a template, or whose template has no lto component, ends here with false, so
    // callers may pass an id that leads nowhere.
    const lto = rulesOf(etid);
    return (
      lto !== undefined &&
      !this.refused.has(etid) &&
      !this.isLtoActive(etid) &&
      isWithinCalendarWindow(lto, services.time.now) &&
      isOpenNow(lto.requirements) &&
      !this.isGroupBusy(etid, lto.groupId) &&
      mayComeAgain(lto, stateOf(etid))
    );
  }

  /** The player has bought the offer. */
  async markLtoPurchaseComplete(etid: number): Promise<void> {
    // Awaited before the follow-up is considered: as long as this offer is pending, a follow-up of
    // the same group would find the group busy.
    await this.send(etid, createMarkLTOCompleteCommand(etid, true));
    Log.Info(`[LTOManager] purchase complete for etid=${etid}`);
    await this.startNext("start_lto_on_purchase", rulesOf(etid)?.startLtoOnPurchase);
  }

  private update(): void {
    if (!this.isEnabled) return;
    for (const { etid, lto } of this.offers) {
      // Without the check for pending, an answer that takes longer than 500 ms would lead to the
      // same command being sent again at the next update.
      if (this.pending.has(etid) || this.refused.has(etid)) continue;
      const state = stateOf(etid);
      if (!state || state.markedFinished) {
        // Not awaited, yet send marks the offer as pending before it first waits. The next offer
        // of the same group in this very loop therefore already finds the group busy.
        if (lto.autoStart && this.canStartLto(etid)) this.start(etid, "auto-starting LTO");
      } else if (isNowExpired(state)) {
        this.markExpired(etid);
      } else if (!isOpenNow(lto.requirements)) {
        // Ends an offer that still has time left, by the same path as expiry, so startLtoOnExpire
        // applies here too.
        Log.Info(`[LTOManager] requirements failed for active LTO etid=${etid}, force-completing`);
        this.markExpired(etid);
      }
    }
  }

  private async markExpired(etid: number): Promise<void> {
    Log.Info(`[LTOManager] LTO expired etid=${etid}`);
    await this.send(etid, createMarkLTOCompleteCommand(etid));
    await this.startNext("start_lto_on_expire", rulesOf(etid)?.startLtoOnExpire);
  }

  private async startNext(chain: string, etid = 0): Promise<void> {
    // An offer without a follow-up arrives here as 0, which canStartLto turns down as long as no
    // template has that id. A follow-up needs no autoStart but must pass the other conditions.
    if (this.canStartLto(etid)) await this.start(etid, `chaining ${chain} →`);
  }

  private async start(etid: number, occasion: string): Promise<void> {
    Log.Info(`[LTOManager] ${occasion} etid=${etid}`);
    await this.send(etid, createStartLTOCommand(etid));
  }

  private async send(etid: number, command: PlayerCommand): Promise<void> {
    this.pending.add(etid);
    // A rejected promise counts like an unsuccessful answer. This way the lines below run in both
    // cases, and the offer doesn't stay pending for good.
    const succeeded = await services.simulation.enqueue(command).then(
      ({ successful }) => successful,
      () => false,
    );
    if (!succeeded) this.refused.add(etid);
    this.pending.delete(etid);
  }

  /** Of each group one offer runs at a time. */
  private isGroupBusy(etid: number, groupId: string): boolean {
    // Offers without a group don't block each other. A pending offer counts as running, because
    // its start may not show in the state yet.
    return this.offers.some(
      (other) =>
        groupId !== "" &&
        other.lto.groupId === groupId &&
        other.etid !== etid &&
        (this.pending.has(other.etid) || this.isLtoActive(other.etid)),
    );
  }
}

const rulesOf = (etid: number) => services.content.getTemplateById(etid)?.components.lto;

/**
 * Before the player is loaded there is no state, so no offer counts as active.
 */
const stateOf = (etid: number): LTOState | undefined =>
  gameState.isPlayerLoaded ? gameState.player.proto.ltoState[etid] : undefined;

const isNowExpired = ({ expiresOn }: LTOState) => services.time.nowMs >= timestampToMs(expiresOn);

/** Once it was bought, an offer returns only if it says so, and after a while. */
function mayComeAgain(lto: LimitedTimeOfferComponent, state: LTOState | undefined): boolean {
  // Without a completion on record there is no pause to wait for: an offer that merely ran out may
  // start again at the next update.
  if (!state?.completionCount) return true;
  if (lto.autoStartOnce || !lto.canRecur || (state.currentIsCompleted && !lto.canRecurSuccess)) return false;
  // With recurFrequencySeconds at 86400, an offer completed at noon may return from noon the next
  // day, that moment included.
  return services.time.nowMs >= timestampToMs(state.lastCompletedOn) + lto.recurFrequencySeconds * 1000;
}

function view({ etid, templateName, lto }: Offer): LimitedTimeOffer {
  // The entry exists, since getActiveLtos lets only offers with a state through and nothing is
  // awaited in between.
  const state = gameState.player.proto.ltoState[etid]!;
  return {
    etid,
    templateName,
    ltoComponent: lto,
    state,
    skinKey: lto.skinKey || "Summer",
    expiresOn: new Date(timestampToMs(state.expiresOn)),
    iapEtid: lto.iapEntityTemplateId,
    bgColor1: lto.theme?.bgColor1 || "#ff8c00",
    bgColor2: lto.theme?.bgColor2 || "#ff6600",
    borderColor: lto.theme?.borderColor || "#9b4dca",
    originalPriceLabel: resolveOriginalPrice(lto),
  };
}
