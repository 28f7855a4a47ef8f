/*
 * Changes and reads the amounts in a player's state, and tells listeners and statistics about it.
 * Reading leaves expired units in place and merely skips them; spending drops them first, so that
 * the front of the list is the unit to take. Permanent amounts of known resources go through
 * setResourceValue, which applies the bounds and starts what a higher collection level brings.
 * Listeners are called after the state has changed, and statistics follow, since they read the new
 * balance.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../core/log";
import { isProvided, services } from "../core/services";
import { Stats, StatsAction, StatsProp } from "../core/stats/stats";
import {
  DiscountedResourceSchema,
  ExpiringResourceSchema,
  type Player as PlayerState,
} from "../schema/generated/game_pb";
import { ET_NAME_TO_ID, KnownETs } from "../schema/knownTemplates";
import { timestampFromMs, timestampToMs } from "../schema/timestamp";
import { onCollectionLevelIncreased } from "./collectionRewards";
import type { GrantContext } from "./grantRecord";
import { markPlayerChanged } from "./playerChanges";

// A player holds a permanent amount of each resource and, besides, single units that expire. Spending takes the
// units that expire soonest first.

const DEFAULT_MAXIMUM = 100_000_000;

type ResourceListener = (resourceId: number, value: number) => void;
/**
 * The value is the whole spendable amount, permanent part included, and not the number of units.
 * Both dates are null when no unit is left.
 */
type ExpiringResourceListener = (
  resourceId: number,
  value: number,
  firstExpiration: Date | null,
  lastExpiration: Date | null,
) => void;

/**
 * Kept by resource id for the whole program, so listeners stay when the player is replaced.
 */
const resourceListeners = new Map<number, Set<ResourceListener>>();
const expiringListeners = new Map<number, Set<ExpiringResourceListener>>();

/** Tells of every change of a balance, but not of units that expire. Returns the way to stop listening. */
export const onResourceChanged = (resourceId: number, listener: ResourceListener) =>
  listen(resourceListeners, resourceId, listener);

/**
 * Hears of units granted and of units taken by consumeExpiringResource. Units that grantResource
 * spends, or that a flush drops, are not announced here.
 */
export const onExpiringResourceChanged = (resourceId: number, listener: ExpiringResourceListener) =>
  listen(expiringListeners, resourceId, listener);

/**
 * A set holds the same function once, so adding it twice gives one call per change, and either way
 * to stop ends both.
 */
function listen<Listener>(listeners: Map<number, Set<Listener>>, resourceId: number, listener: Listener) {
  const ofResource = listeners.get(resourceId) ?? new Set();
  listeners.set(resourceId, ofResource.add(listener));
  return () => void ofResource.delete(listener);
}

function announce(state: PlayerState, id: number, time: Date): void {
  emit(resourceListeners, id, getResourceValueWithExpiring(state, id, time));
}

function announceExpiring(state: PlayerState, id: number, time: Date): void {
  const { firstExpiration, lastExpiration } = getExpiringResourceValue(state, id, time);
  const value = getResourceValueWithExpiring(state, id, time);
  emit(resourceListeners, id, value);
  emit(expiringListeners, id, value, firstExpiration, lastExpiration);
}

/** A listener that fails must not undo what the wallet did, nor stop the command that did it. */
function emit<Values extends unknown[]>(
  listeners: Map<number, Set<(resourceId: number, ...values: Values) => void>>,
  id: number,
  ...values: Values
): void {
  // Comes before the listeners and doesn't depend on there being any, so each announced change
  // also marks the player.
  markPlayerChanged();
  // Goes over a copy, so a listener may add or stop others without upsetting this round.
  for (const listener of [...(listeners.get(id) ?? [])]) {
    try {
      listener(id, ...values);
    } catch (error) {
      Log.Error(`[Player] resource listener threw: ${error}`);
    }
  }
}

/**
 * The stored number as it is, without a look at the template or at expiring units.
 */
export const getWalletBalance = (state: PlayerState, id: number): number => state.wallet[id] ?? 0;

/** Without the units that expire. A template that is no resource has no amount. */
export function getPermanentResourceValue(state: PlayerState, id: number): number {
  const template = services.content.getTemplateById(id);
  // An id without a template keeps its stored balance; only a template that is known and no
  // resource gives 0.
  return template && !template.components.resource ? 0 : getWalletBalance(state, id);
}

interface ExpiringUnits {
  count: number;
  firstExpiration: Date | null;
  lastExpiration: Date | null;
}

export function getExpiringResourceValue(state: PlayerState, id: number, time: Date): ExpiringUnits {
  const expirations = expirationsAfter(state, id, time);
  const dateAt = (index: number) =>
    expirations.length > 0 ? new Date(timestampToMs(expirations.at(index))) : null;
  return { count: expirations.length, firstExpiration: dateAt(0), lastExpiration: dateAt(-1) };
}

/** What the player can spend, and what screens show. */
export const getResourceValueWithExpiring = (state: PlayerState, id: number, time = services.time.now) =>
  getPermanentResourceValue(state, id) + expirationsAfter(state, id, time).length;

/** Soonest first. */
function expirationsAfter(state: PlayerState, id: number, time: Date) {
  // filter makes a new array, so sorting it leaves the stored order alone. A unit that expires
  // exactly at `time` no longer counts.
  return (state.expiringWallet[id]?.expirations ?? [])
    .filter((expiration) => timestampToMs(expiration) > time.getTime())
    .sort((a, b) => timestampToMs(a) - timestampToMs(b));
}

/** Keeps the amount within the bounds of the resource. */
export function setResourceValue(state: PlayerState, id: number, value: number): void {
  const resource = services.content.getTemplateById(id)?.components.resource;
  // Nothing is stored or announced for an id that is unknown or no resource.
  if (!resource) return;
  const before = getWalletBalance(state, id);
  // A maxValue of 0 means the default maximum. With bounds of 2 and 30, 50 becomes 30 and -50
  // becomes 2.
  const after = Math.max(resource.minValue, Math.min(value, resource.maxValue || DEFAULT_MAXIMUM));
  state.wallet[id] = after;
  announce(state, id, services.time.now);
  // Compares the amounts after the bounds were applied, so a level already at its maximum brings
  // nothing new.
  if (id === KnownETs.CollectionLevel && after > before) onCollectionLevelIncreased(state, before, after);
}

/** What a player starts with, of each resource that they never had. One that they have spent stays at 0. */
export function setInitialResources(state: PlayerState): void {
  for (const id of Object.values(ET_NAME_TO_ID)) {
    const resource = services.content.getTemplateById(id)?.components.resource;
    // Asks whether there is an entry, not whether it is above 0; otherwise a spent resource would
    // be filled up again.
    if (id in state.wallet || !resource) continue;
    setResourceValue(state, id, resource.initialValue);
    Log.Info(`[LogPlayerState] Set default for resource ${id}: ${resource.initialValue}`);
  }
}

/** A negative amount spends. Whether the player can afford it is for the caller to check. */
export function grantResource(
  state: PlayerState,
  id: number,
  amount: number,
  time = services.time.now,
  context: GrantContext = "Unknown",
): void {
  // What is left for the permanent amount: spending 5 with 3 live units gives -5 + 3 = -2,
  // spending 2 gives 0.
  const permanent = amount < 0 ? amount + spendExpiringUnits(state, id, -amount, time) : amount;
  // The units covered it all. The permanent amount stays, but the total has dropped, and listeners
  // need to hear that.
  if (amount < 0 && permanent === 0) {
    announce(state, id, time);
  } else if (!services.content.getTemplateById(id)) {
    // Without a template there are no bounds to apply, so the balance may go below 0.
    state.wallet[id] = getWalletBalance(state, id) + permanent;
    emit(resourceListeners, id, getWalletBalance(state, id));
  } else {
    // Starts from the permanent amount alone; with the total, units that expire would turn into
    // permanent ones.
    setResourceValue(state, id, getPermanentResourceValue(state, id) + permanent);
    if (permanent > 0 && isProvided("levels") && services.levels.isInit) {
      // Gets the amount granted, even where the maximum kept part of it out of the wallet.
      services.levels.onResourceAdded(id, permanent);
    }
  }
  // Reports the full amount, with the part that units paid.
  reportResourceChange(state, id, amount, time, context);
}

/** Returns how many units it could spend. */
function spendExpiringUnits(state: PlayerState, id: number, count: number, time: Date): number {
  // Must come first: it drops expired units and sorts the rest, so that splice takes live ones,
  // soonest first. With fewer than `count` it takes what there is.
  flushAndSortExpiringWallet(state, time);
  return state.expiringWallet[id]?.expirations.splice(0, count).length ?? 0;
}

/**
 * Goes through the units of all resources, not just the one being spent, and counts those that
 * expired. Listeners are not told.
 */
export function flushAndSortExpiringWallet(state: PlayerState, time: Date): void {
  for (const [key, units] of Object.entries(state.expiringWallet)) {
    const id = Number(key);
    const kept = expirationsAfter(state, id, time);
    const expired = units.expirations.length - kept.length;
    // Stored even when nothing expired, because spending relies on the order.
    units.expirations = kept;
    if (expired === 0) continue;
    markPlayerChanged();
    Stats.Count(StatsAction.econ_resource_spent, {
      [StatsProp.entity_template_name]: nameOf(id),
      [StatsProp.source]: "ExpiredResource",
      [StatsProp.quantity]: expired,
      [StatsProp.new_value]: kept.length,
    });
  }
}

/** Returns how many expiring units of the resource are then stored; 0 when it refuses. */
export function grantExpiringResource(
  state: PlayerState,
  id: number,
  count: number,
  time: Date,
  seconds: number,
  context: GrantContext = "Unknown",
): number {
  if (!services.content.getTemplateById(id)?.components.resource) {
    Log.Error(`[Player] grantExpiringResource: etid ${id} is not a resource`);
    return 0;
  }
  state.expiringWallet[id] ??= create(ExpiringResourceSchema, { entityTemplateId: id });
  // This is the stored list itself, so the pushes below change the player's state.
  const { expirations } = state.expiringWallet[id];
  const expiry = time.getTime() + seconds * 1000;
  // Units of one grant share one expiration but are stored singly, so they can be spent one at a
  // time.
  for (let unit = 0; unit < count; unit++) expirations.push(timestampFromMs(expiry));
  announceExpiring(state, id, time);
  reportResourceChange(state, id, count, time, context);
  // Counts what is stored, including expired units that no flush has dropped yet.
  const total = expirations.length;
  Log.Info(
    `[Player] Granted expiring resource etid=${id} x${count} (expires in ${seconds}s, total=${total})`,
  );
  return total;
}

/** Spends the unit that expires soonest; false when there is none. */
export function consumeExpiringResource(state: PlayerState, id: number, time: Date): boolean {
  // Expired units may have been dropped even when the answer is false.
  if (spendExpiringUnits(state, id, 1, time) === 0) return false;
  announceExpiring(state, id, time);
  return true;
}

/**
 * Adds a discount beside those still running, even for the same resource, and uses the occasion to
 * drop expired ones.
 */
export function grantResourceDiscount(
  state: PlayerState,
  id: number,
  percentage: number,
  time: Date,
  seconds: number,
): void {
  cleanExpiredDiscounts(state, time);
  state.discountedResources.push(
    create(DiscountedResourceSchema, {
      entityTemplateId: id,
      discountPercentage: percentage,
      expiresAt: timestampFromMs(time.getTime() + seconds * 1000),
    }),
  );
  markPlayerChanged();
  Log.Info(`[Player] Granted ${percentage}% discount on etid=${id} (expires in ${seconds}s)`);
}

function cleanExpiredDiscounts(state: PlayerState, time: Date): void {
  state.discountedResources = state.discountedResources.filter(
    ({ expiresAt }) => timestampToMs(expiresAt) > time.getTime(),
  );
}

const nameOf = (id: number): string => services.content.resolveEntityName(id) ?? `etid_${id}`;

/**
 * Only these two are reported when granted or spent.
 */
const trackedResources: readonly number[] = [KnownETs.PremiumCurrency, KnownETs.Star];

/**
 * Has to be called after the change, because new_value is read from the state here. Spending is
 * reported as a positive quantity.
 */
function reportResourceChange(
  state: PlayerState,
  id: number,
  delta: number,
  time: Date,
  context: GrantContext = "Unknown",
): void {
  if (delta === 0 || !trackedResources.includes(id)) return;
  Stats.Count(delta > 0 ? StatsAction.econ_resource_earned : StatsAction.econ_resource_spent, {
    [StatsProp.entity_template_name]: nameOf(id),
    [StatsProp.source]: context,
    [StatsProp.quantity]: Math.abs(delta),
    [StatsProp.new_value]: getResourceValueWithExpiring(state, id, time),
  });
}
