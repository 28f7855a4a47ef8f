/*
 * Signs the player in to the social service and starts what depends on its answer. The raw
 * response of that one call is handed to the match, league and event managers in turn, whose inits
 * are awaited. Work that may finish later, such as suggested matches, bot games and registrations,
 * is set off without waiting, and its failures become warnings. The user account must be
 * identified beforehand, since its tokens and device id go into the request.
 */
import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { EventManager } from "../../live/events/eventManager";
import { LeagueManager } from "../../live/leagues/leagueManager";
import { MatchManager } from "../../live/matches/matchManager";
import { SuggestedMatchesManager } from "../../live/matches/suggestedMatchesManager";
import { SocialManager } from "../../live/social/socialManager";
import { device } from "../../platform/device";
import { gameState } from "../../simulation/gameState";

/** Meets the other players: one answer of the social service starts matches, leagues and events. */
export async function initSocial(): Promise<void> {
  Log.Info("[SocialInit] beginning social init action");
  provide("social", new SocialManager());
  Log.Info("[ServiceLocator] SocialManager created");
  const { social, userAccount } = services;
  // Missing session tokens are sent as empty strings. Of the language only the part before the
  // first hyphen is sent, so "pt-BR" becomes "pt", and an empty language becomes "en".
  const settings = {
    appId: services.gameConstants.appId,
    gameSessionToken: userAccount.gameSessionToken ?? "",
    userSessionToken: userAccount.userSessionToken ?? "",
    appVersion: services.environment.version,
    deviceId: userAccount.deviceId,
    deviceLanguage: device.language.split("-")[0] || "en",
    platform: userAccount.platform,
    clientMeta: "",
    level: gameState.player.proto.highestLevelCompleted,
  };
  const { successful, errorCode, me, friends, bots, rawResponse } = await social.init(settings);
  // An answer without the player's own entry counts as a failure too. Throwing here ends the step
  // before the match, league and event managers are provided.
  if (!successful || !me) {
    throw new Error(`[SocialInit] failed to initialize social — errorCode=${errorCode}`);
  }

  provide("match", new MatchManager());
  provide("league", new LeagueManager());
  provide("events", new EventManager());
  provide("suggestedMatches", new SuggestedMatchesManager());
  const { match, league, events, suggestedMatches } = services;
  // These inits are awaited because the enabled and registration flags are read further down. A
  // rejection in one of them fails the whole step, unlike the work passed to attempt.
  await match.init(social, rawResponse);
  Log.Info(`[ServiceLocator] MatchManager created — enabled=${match.enabled}`);
  await league.init(social, rawResponse);
  Log.Info(`[ServiceLocator] LeagueManager created — enabled=${league.enabled}`);
  await events.init(social, rawResponse);
  Log.Info(`[ServiceLocator] EventManager created — enabled=${events.enabled}`);

  attempt("suggested matches init", async () => {
    await suggestedMatches.init(bots);
    Log.Info("[ServiceLocator] SuggestedMatchesManager initialized");
  });
  // Bot games are scheduled only if matches turned out to be enabled.
  if (match.enabled) attempt("bot game scheduling", () => match.scheduleAndActivateBotGames());
  // A player who is already registered is not registered again at the next start; the same holds
  // for events below.
  if (league.enabled && !league.isRegistered) {
    Log.Info("[SocialInit] auto-registering for leagues");
    attempt("league auto-register", () => league.register());
  }
  if (events.enabled && !events.hasRegistered) {
    Log.Info("[SocialInit] auto-registering for events");
    attempt("event auto-register", () => events.globalRegister());
  }
  Log.Info(
    `[SocialInit] social ready — playerId=${me.playerId}, screenName=${me.screenName}, friends=${friends.length}, matchEnabled=${match.enabled}, leagueEnabled=${league.enabled}, eventsEnabled=${events.enabled}`,
  );
}

/** The game starts without waiting for it: screens follow what comes. */
function attempt(what: string, work: () => Promise<unknown>): void {
  // The promise is not returned, so nobody can wait for it. The catch keeps a failure from
  // becoming an unhandled rejection.
  work().catch((error) => Log.Warn(`[SocialInit] ${what} failed: ${error}`));
}
