import { services } from "../../core/services";
import { gameState } from "../../simulation/gameState";
import { showLevelUpDialog } from "../dialogRequests";

/** Whoever asks meanwhile waits for the same dialog. */
let celebration: Promise<void> | undefined;

/** To be awaited after whatever may have brought experience. Levels that pay nothing wait for one that does. */
export async function checkAndShowLevelUp(): Promise<boolean> {
  if (celebration) await celebration;
  const { levels } = services;
  const configId = levels.defaultConfigEtid;
  if (configId === undefined || !levels.hasUnseenLevelUp(configId)) return false;
  const { unseenGrants } = gameState.player.proto.levelState[configId]!;
  if (unseenGrants.length === 0) return false;
  celebration = showLevelUpDialog(configId, levels.getPlayerLevel(configId), [...unseenGrants]);
  await celebration;
  return true;
}
