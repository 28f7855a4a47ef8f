/*
 * Describes how the search for the player's account on this device ended, and builds such a result
 * from a code and whichever members differ from the defaults.
 */
import type { GameAccount, LocalAccountState, UserAccount } from "./accounts";

export enum IdentifyUserResultCode {
  /** Also the code of a result that carries an error. */
  NewInstall = "NewInstall",
  HasUserAccountButNoneActive = "HasUserAccountButNoneActive",
  HasUserAccountButNoActiveGameAccount = "HasUserAccountButNoActiveGameAccount",
  ActiveAccount = "ActiveAccount",
  ErrorOccurred = "ErrorOccurred",
}

export interface IdentifyUserResult {
  resultCode: IdentifyUserResultCode;
  activeAccount: UserAccount | null;
  activeGameAccount: GameAccount | null;
  localAccountState: LocalAccountState | null;
  /** 0, or one of UserAccountErrorCodes. */
  errorCode: number;
  playerOverrides: string;
}

/**
 * `members` is spread last, so it overrides the defaults. With a code alone, the accounts and the
 * local state are null and `errorCode` is 0.
 */
export const identifyResult = (
  resultCode: IdentifyUserResultCode,
  members: Partial<IdentifyUserResult> = {},
): IdentifyUserResult => ({
  resultCode,
  activeAccount: null,
  activeGameAccount: null,
  localAccountState: null,
  errorCode: 0,
  playerOverrides: "",
  ...members,
});
