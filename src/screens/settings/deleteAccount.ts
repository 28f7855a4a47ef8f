import { services } from "../../core/services";
import { appState } from "../../platform/appState";
import { removeDeviceSaves } from "../../simulation/saves/deviceSaves";

/** False when the service didn't delete the account: then the device keeps everything too. */
export async function deleteAccount(): Promise<boolean> {
  const { successful } = await services.userAccount.deleteUserAccount();
  if (!successful) return false;
  services.simulation.abandonAndStop();
  removeDeviceSaves();
  appState.restart();
  return true;
}
