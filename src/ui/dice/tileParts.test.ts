/*
 * Checks how the rewards of a chest are summed up for display. The first test feeds part grants to
 * the summary against a small world of templates and player state; the second sends resource
 * grants through `presentChest` and reads the result from the overlay queue.
 */
import { expect, test } from "vitest";
import { chestOverlayQueue } from "../../live/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";
import { startTestWorld } from "../../simulation/testWorld";
import { presentChest } from "../presentChest";
import { buildTilePartDisplayInfos } from "./tileParts";

test("the parts of a chest are told for each dice skin, as the player now has them", () => {
  // The third template has no `tileStyle`, and 99 below has no template at all: both must be left
  // out of the result.
  const [cat, gold, other] = [1, 2, 3];
  startTestWorld({
    templates: {
      [cat]: { tileStyle: { diceAssetFolder: "Animal/Cat", numTileParts: 9 } },
      [gold]: { tileStyle: { diceAssetFolder: "Materials/Gold", diceBodyColor: "#fc0" } },
      [other]: {},
    },
    player: { cosmeticsState: { tilePartsByTileEtid: { [cat]: 9 }, tileStates: { [cat]: { level: 1 } } } },
  });
  const parts = (grantSubjectId: number, grantAmount: number) => ({
    grantType: GrantType.TilePartGrant,
    grantSubjectId,
    grantAmount,
  });
  // Has the same subject as the cat's parts but another type, so its 50 must not be counted.
  const gems = { ...parts(cat, 50), grantType: GrantType.ResourceGrant };
  const infos = buildTilePartDisplayInfos([
    parts(cat, 2),
    gems,
    parts(gold, 4),
    parts(cat, 3),
    parts(other, 1),
    parts(99, 1),
  ]);
  // The cat gets 2 + 3 = 5 parts, but owns the 9 of the player state, not 14, because the state
  // already includes them. Gold has no entry there, so its 4 granted parts count as owned, and
  // without a `numTileParts` it needs 1. Its body colour also rules out a texture.
  expect(infos).toEqual([
    {
      tileEtid: cat,
      tileName: "template_1",
      partsGranted: 5,
      partsOwnedAfter: 9,
      partsNeeded: 9,
      unlocked: true,
      thumbUrl: "/assets/dice-skins/Animal/Cat/thumb.png",
      textureUrl: "/assets/dice-skins/Animal/Cat/DiceUV.png",
      bodyColor: "",
      dotsColor: "",
    },
    expect.objectContaining({
      partsOwnedAfter: 4,
      partsNeeded: 1,
      unlocked: false,
      textureUrl: "",
      bodyColor: "#fc0",
    }),
  ]);
});

test("a chest shows each resource once", () => {
  const { ResourceGrant, ExpiringResourceGrant } = GrantType;
  // The two plain grants of resource 1 become 32 + 10 = 42. The expiring one has the same subject
  // but stays apart, and comes last although it was given before resource 2.
  const grants = [
    [ResourceGrant, 1, 32],
    [ExpiringResourceGrant, 1, 5],
    [ResourceGrant, 2, 2],
    [ResourceGrant, 1, 10],
  ].map(([grantType, grantSubjectId, grantAmount]) => ({ grantType, grantSubjectId, grantAmount }) as never);
  presentChest("wood", grants);
  const shown = chestOverlayQueue.take()!.grants;
  expect(shown.map((grant) => [grant.grantType, grant.grantSubjectId, grant.grantAmount])).toEqual([
    [ResourceGrant, 1, 42],
    [ResourceGrant, 2, 2],
    [ExpiringResourceGrant, 1, 5],
  ]);
});
