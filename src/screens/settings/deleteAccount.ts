import { UserAccountErrorCodes } from "../../core/identity/identityRequests";
import { services } from "../../core/services";
import { appState } from "../../platform/appState";
import { removeDeviceSaves } from "../../simulation/saves/deviceSaves";

const UNCONFIRMED = [UserAccountErrorCodes.RequestTimedOut, UserAccountErrorCodes.ResponseParseError];

/** Without the service's word the device keeps everything. Answers with what the player is then told. */
export async function deleteAccount(): Promise<string | undefined> {
  const { successful, errorCode } = await services.userAccount.deleteUserAccount();
  if (!successful) {
    return UNCONFIRMED.includes(errorCode) ? "deleteaccountdialog_unconfirmed" : "deleteaccountdialog_failed";
  }
  services.simulation.abandonAndStop();
  removeDeviceSaves();
  appState.restart();
}
