import { type Grant as GrantMessage, GrantType } from "../src/schema/generated/game_pb";
import { id, type TemplateName } from "./ids";
import type { Data } from "./templates";

export type Grant = Data<GrantMessage>;

const resource = (name: TemplateName) => {
  const grantSubjectId = id(name);
  return (grantAmount: number): Grant => ({
    grantType: GrantType.ResourceGrant,
    grantSubjectId,
    grantAmount,
  });
};

export const gems = resource("e_resource_premium_currency");
export const coins = resource("e_resource_tile_upgrade");
export const swaps = resource("e_resource_swap");
export const xp = resource("e_resource_xp");

/** The same resource as `grant`, in a random amount. */
export const between = (minAmount: number, maxAmount: number, grant: (amount: number) => Grant): Grant => ({
  ...grant(minAmount),
  grantType: GrantType.RandomResourceGrant,
  minAmount,
  maxAmount,
});

export const chest = (lootTable: TemplateName): Grant => ({
  grantType: GrantType.LootTableGrant,
  grantSubjectId: id(lootTable),
  grantAmount: 1,
});

/** Cards of dice that the player doesn't own yet, or of the named dice. */
export const diceCards = (grantAmount: number, dice?: TemplateName): Grant => ({
  grantType: GrantType.TilePartGrant,
  grantSubjectId: dice ? id(dice) : 0,
  grantAmount,
});

export const daysWithoutAds = (days: number): Grant => ({
  grantType: GrantType.ExtendAdFreeGrant,
  grantAmount: days * 24 * 60,
});

/** Adds to one of the player's counters; requirements read them. */
export const count = (counter: string, grantAmount: number): Grant => ({
  grantType: GrantType.CounterGrant,
  grantSubject: counter,
  grantAmount,
});

/** The points that the league gives for this action. */
export const leaguePoints = (action: "WinMatch" | "WinMatchDJ"): Grant => ({
  grantType: GrantType.LeagueScoreGrant,
  grantSubject: action,
});
