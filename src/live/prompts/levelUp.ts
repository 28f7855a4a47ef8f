import { shared } from "../../core/once";
import { services } from "../../core/services";
import { gameState } from "../../simulation/gameState";
import { showLevelUpDialog } from "../dialogRequests";

/** To be awaited after whatever may have brought experience. Levels that pay nothing wait for one that does. */
export const checkAndShowLevelUp = shared(async () => {
  const { levels } = services;
  const configId = levels.defaultConfigEtid;
  if (configId === undefined || !levels.hasUnseenLevelUp(configId)) return false;
  const { unseenGrants } = gameState.player.proto.levelState[configId]!;
  if (unseenGrants.length === 0) return false;
  await showLevelUpDialog(configId, levels.getPlayerLevel(configId), [...unseenGrants]);
  return true;
});
