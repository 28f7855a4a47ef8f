import { services } from "../../core/services";
import { KnownETs } from "../../schema/knownTemplates";
import { isFeatureOpen } from "../../simulation/featureGate";

export type Corner = "upperLeft" | "lowerLeft" | "upperRight" | "lowerRight";

/** Which feature has each corner of the lobby: the first that the content names, the game has a pill for, and is open. */
export function resolveLobbyPills(pills: object): Partial<Record<Corner, string>> {
  const slots = services.content.getTemplateById(KnownETs.LobbyPills)?.components.lobbyPills;
  const choose = (corner: Corner) =>
    slots?.[corner]?.featureEtids
      .filter((id) => isFeatureOpen(id))
      .map((id) => services.content.resolveEntityName(id)!)
      .find((name) => Object.hasOwn(pills, name));
  return {
    upperLeft: choose("upperLeft"),
    lowerLeft: choose("lowerLeft"),
    upperRight: choose("upperRight"),
    lowerRight: choose("lowerRight"),
  };
}
