/*
 * Checks which feature `resolveLobbyPills` gives each corner, first in a world without lobby
 * content and then with five features that each differ in one respect.
 */
import { expect, test } from "vitest";
import { KnownETs } from "../../schema/knownTemplates";
import { startTestWorld } from "../../simulation/testWorld";
import { resolveLobbyPills } from "./resolveLobbyPills";

test("each corner has the first feature that is open and has a pill", () => {
  const [missing, locked, without, first, second] = [1, 2, 3, 4, 5];
  const never = [{ requirementType: 100, checkType: 4, checkAmount: 1 }];
  const slot = (...featureEtids: number[]) => ({ featureEtids });
  // In the upper left, 1 has no template, 2 is locked and 3 has no pill, so 4 wins. The lower left
  // lists 5 before 4 and gets 5: the order decides, not the id.
  const lobbyPills = {
    upperLeft: slot(missing, locked, without, first, second),
    lowerLeft: slot(second, first),
    upperRight: slot(locked),
  };
  const pills = { template_2: 1, template_4: 1, template_5: 1 };
  startTestWorld();
  // The result has all four corners as keys with undefined values, which `toEqual` treats as
  // absent.
  expect(resolveLobbyPills(pills)).toEqual({});
  startTestWorld({
    templates: {
      [KnownETs.LobbyPills]: { lobbyPills },
      [locked]: { feature: { requirements: { unlock: never } } },
      [without]: {},
      [first]: {},
      [second]: { feature: {} },
    },
  });
  expect(resolveLobbyPills(pills)).toEqual({ upperLeft: "template_4", lowerLeft: "template_5" });
});
