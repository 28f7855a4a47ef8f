/*
 * Answers what the game asks about people: the opening call with what it needs to start, changes
 * of the player's own name and picture, and lookups of others by id. Init gathers its answer from
 * the league, event and match modules. Bots and real players are looked up by the same kind of id,
 * and a bot is tried first.
 */
import { listOf, Refusal, textOf } from "../service";
import { secondsOf, type World } from "../world";
import { BOTS, botProfile, findBot } from "./bots";
import { describeEvents } from "./events";
import { describeLeague } from "./leagues";
import { describeMatches } from "./matches";
import { noteVisit, ownProfileOf, type Player, profileOf, readPlayer, type SocialAction } from "./player";

const ScreenNameError = { TooShort: 9001, TooLong: 9005 };

export const profileActions: Record<string, SocialAction> = {
  Init(player, body, world) {
    // Read before noteVisit, which sets lastSeen and would make everyone look known.
    const isNew = player.lastSeen === 0;
    noteVisit(player, body, world);
    return {
      IsNew: isNew,
      CurrentPlayer: ownProfileOf(player),
      Friends: [],
      Bots: BOTS.map((bot) => bot.id),
      MatchState: describeMatches(player, world),
      ...describeLeague(player, secondsOf(world)),
      EventInit: describeEvents(player, secondsOf(world)),
    };
  },

  UpdateScreenName(player, body) {
    const name = textOf(body, "NewScreenName").trim();
    // Measured after trimming, so two letters between spaces are too short; lengths of 3 and 30
    // are both allowed.
    if (name.length < 3) throw new Refusal(ScreenNameError.TooShort);
    if (name.length > 30) throw new Refusal(ScreenNameError.TooLong);
    // The picture is optional, but a malformed one refuses the whole change, name included.
    if (body.AvatarUrl !== undefined) {
      const avatarUrl = textOf(body, "AvatarUrl");
      if (!/^Avatar: \d+$/.test(avatarUrl)) throw new Refusal();
      player.avatarUrl = avatarUrl;
    }
    player.name = name;
    player.hasCustomName = true;
    return { CurrentPlayer: ownProfileOf(player) };
  },

  ResolveProfiles(player, body, world) {
    const ids = listOf(body, "PlayerIds").filter((id): id is number => Number.isInteger(id));
    return { Results: Object.fromEntries(ids.map((id) => [id, resolveProfile(player, id, world)])) };
  },

  /** Nothing is pushed from here, though the game hears that its token arrived. */
  Notifications(_, body) {
    if (body.TestNotif) throw new Refusal();
    return {};
  },
};

function resolveProfile(asking: Player, id: number, world: World): object | null {
  const bot = findBot(id);
  if (bot) return botProfile(bot, asking, secondsOf(world));
  const player = readPlayer(world, id);
  // An id that belongs to nobody is answered with null instead of a refusal.
  return player ? profileOf(player) : null;
}
