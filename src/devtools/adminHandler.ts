/*
 * Carries out the developer commands that change a player directly. Loading the module registers
 * `handleAdmin` for "admin" commands. The handler turns away release builds, then picks by action
 * type: a grant goes straight to `setResource`, while a dev action is looked up by name in
 * `devActions` and given the command's two integers. Throughout, a returned refusal means the
 * command was turned down, and undefined means it was carried out.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../core/log";
import { services } from "../core/services";
import { AdminActionType, TileStyleStateSchema } from "../schema/generated/game_pb";
import { KnownETs } from "../schema/knownTemplates";
import { type CommandHandler, type Refusal, refuse } from "../simulation/commandHandler";
import { registerCommand } from "../simulation/commandTable";
import { type LootTableResult, rollLootTable } from "../simulation/lootTables";
import type { Player } from "../simulation/player";

/** The newest chest that a developer opened. */
export let lastTestLootResult: LootTableResult | undefined;

/** The numbers are the command's integer arguments. */
type DevAction = (player: Player, first: number, second: number) => Refusal | undefined;

/**
 * The name comes from the command's text, so the lookup uses a `Map`: a plain object would also
 * answer to inherited names such as "constructor". The named functions further down can be listed
 * here because function declarations are hoisted.
 */
const devActions = new Map<string, DevAction>(
  Object.entries<DevAction>({
    SetResourceValue: setResource,
    IncrementGameComplete({ playerStats }) {
      playerStats.gamesPlayed++;
      playerStats.gamesStarted++;
      playerStats.gamesWon++;
    },
    IncrementTurnsPlayed({ proto }) {
      proto.turnsCompleted++;
      proto.dailyTurnsCompleted++;
    },
    SkipFtueMatches({ proto }) {
      // Sets the count to the number of tuning entries, so two entries give 2. If the template or
      // component is absent, the count becomes 0.
      const tuning = services.content.getTemplateById(KnownETs.GlobalTuning)?.components.globalTuning;
      proto.ftueMatchesPlayed = tuning?.ftueTuning.length ?? 0;
    },
    FreeChest: openFreeChest,
    UnlockAllTiles: unlockAllTiles,
    SetEngagementBucket({ proto }, turnsPerDay) {
      // Two equal days make the two-day average exactly the number asked for: 35 gives [35, 35]
      // and an average of 35. The earlier history is replaced, not extended.
      proto.recentDaysTurnsPlayed = [turnsPerDay, turnsPerDay];
      proto.dailyTurnsCompleted = 0;
      // Emptied along with the history, so no factor cached under the former average stays behind.
      proto.engagementModValues = {};
    },
  }),
);

const handleAdmin: CommandHandler<"admin"> = (command, { player }) => {
  // Comes before the command is even read, so no action type can slip past it.
  if (services.gameConstants.isReleaseBuild) return refuse("Release builds take no admin commands");
  const { actionType, stringArgument, intArgument, intArgument2 } = command;
  switch (actionType) {
    case AdminActionType.AdminActionTypeGrantResource:
      // Adds to the permanent balance, because the sum is written back as the permanent balance.
      // With 7 permanent and 2 expiring units, a grant of 1 writes 8. A negative amount lowers the
      // balance.
      return setResource(player, intArgument, player.getPermanentResourceValue(intArgument) + intArgument2);
    case AdminActionType.AdminActionTypeDevAction: {
      const action = devActions.get(stringArgument);
      return action
        ? action(player, intArgument, intArgument2)
        : refuse(`Unknown dev action: ${stringArgument}`);
    }
    default:
      return refuse(`Unknown admin action type: ${actionType}`);
  }
};

// Registration is a side effect of loading, so the game has this handler only after something
// imports the module.
registerCommand("admin", handleAdmin, {
  urgent: true,
  needs: ["requirements", "random", "collectionLevel"],
});

/**
 * Serves both the grant and the "SetResourceValue" action, where the two integers are the id and
 * the new value. An unknown id is refused before the player is touched. Limits are left to the
 * player: with a maximum of 1000, a value of 5000 ends as 1000 and -5 as 0.
 */
function setResource(player: Player, id: number, value: number): Refusal | undefined {
  if (!services.content.getTemplateById(id)) return refuse(`Template not found for ETID: ${id}`);
  player.setResourceValue(id, value);
}

/** The player gets nothing of it but the dice parts. */
function openFreeChest(player: Player): Refusal | undefined {
  // Both checks come before the assignment, so a refused chest leaves the previous result in
  // place.
  const template = services.content.getTemplateById(KnownETs.LootTurnsChestGold);
  if (!template) return refuse("Loot table LootTurnsChestGold not found");
  const { lootTable } = template.components;
  if (!lootTable) return refuse("No LootTableComponent on e_loot_turns_chest_gold");
  // The grants are kept for viewing and are not applied here, so the wallet stays as it was.
  lastTestLootResult = rollLootTable(player, lootTable);
  const { flattenedResourceGrants, otherGrants } = lastTestLootResult;
  Log.Info(
    `[FreeChest] Rolled loot: ${flattenedResourceGrants.length} resources, ${otherGrants.length} other grants`,
  );
}

function unlockAllTiles(player: Player): undefined {
  const { tileStates } = player.ensureCosmeticsState();
  // The list is complete before the first write, so the filter sees the states as they were when
  // the action began.
  const locked = services.content
    .getTemplatesByTag("TileSet")
    .flatMap(({ components }) => components.tileSet?.tileStyleEtids ?? [])
    .filter((id) => {
      // An id without a template or without a tile style drops out here. Default tiles are
      // skipped, and tiles that already have a state keep it, so a tile at level 3 isn't put back
      // to 1.
      const style = services.content.getTemplateById(id)?.components.tileStyle;
      return style && !style.isDefaultTile && !(id in tileStates);
    });
  for (const id of locked) tileStates[id] = create(TileStyleStateSchema, { level: 1 });
  Log.Info(`[UnlockAllTiles] unlocked ${locked.length} tiles`);
}
