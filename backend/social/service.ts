/*
 * Wraps the social actions into one signed service. A call has its signature checked first; then
 * the sender's player is loaded or created, brought up to the current season, handed to the action
 * and stored if anything changed. Actions therefore just modify the player they are given.
 */
import { createHash } from "node:crypto";
import { requireGame } from "../accounts";
import { localSettings } from "../localSettings";
import { type Action, Refusal, type Service, serviceOf } from "../service";
import { secondsOf, type World } from "../world";
import { eventActions } from "./events";
import { leagueActions, rollOverSeason } from "./leagues";
import { matchActions } from "./matches";
import { createPlayer, readPlayer, type SocialAction, writePlayer } from "./player";
import { profileActions } from "./profiles";

/** Every request is signed, and concerns the player who sends it. */
export function socialService(world: World): Service {
  const asPlayer = (act: SocialAction): Action => {
    return (body) => {
      const owner = requireGame(world, body);
      const player = readPlayer(world, owner.gameId) ?? createPlayer(world, owner);
      // Taken before the season rolls over, so that a settled season is stored even if the action
      // itself changes nothing. A throw in between skips the write.
      const before = JSON.stringify(player);
      rollOverSeason(player, secondsOf(world));
      const answer = act(player, body, world);
      if (JSON.stringify(player) !== before) writePlayer(world, player);
      return answer;
    };
  };
  const actions = { ...profileActions, ...matchActions, ...leagueActions, ...eventActions };
  const serve = serviceOf(
    Object.fromEntries(Object.entries(actions).map(([name, action]) => [name, asPlayer(action)])),
  );
  return (call) => {
    // The digest covers the call's raw content, followed by a colon and the constant, and is
    // compared in upper case.
    const signature = createHash("md5")
      .update(call.raw)
      .update(`:${localSettings.signingConstant}`)
      .digest("hex");
    if (call.headers["session-id"] !== signature.toUpperCase()) throw new Refusal();
    return serve(call);
  };
}
