import { services } from "../../core/services";
import type { StorePlatform, StoreTransaction } from "../../platform/purchaseKit";

/** All in which the two stores differ. */
export interface PhoneStore {
  tag: string;
  platform: StorePlatform;
  /** Under which products are bound to this store. */
  key: string;
  /** As in "no iOS products". */
  products: string;
  getBundleName(): string;
  /** What the backend checks. */
  buildReceipt(transaction: StoreTransaction, receipt: string): string;
  describeReceipt(transaction: StoreTransaction, receipt: string): string;
  /** Whether the newest purchase is kept for developers to look at. */
  recordsAttempts: boolean;
  /** Of what goes well: warnings are shipped. */
  logLevel: "Info" | "Warn";
  describeVerified(templateName: string, transactionId: string): string;
}

export const appStore: PhoneStore = {
  tag: "[IOSIAPManager]",
  platform: "ios-appstore",
  key: "IPhonePlayer",
  products: "iOS products",
  getBundleName: () => services.gameConstants.iosBundleName,
  buildReceipt: ({ id }, receipt) =>
    receipt && JSON.stringify({ Store: "AppleAppStore", TransactionID: id, Payload: receipt }),
  describeReceipt: (_, receipt) => `appStoreReceipt.len=${receipt.length}`,
  recordsAttempts: false,
  logLevel: "Info",
  describeVerified: (templateName) => `purchase verified for ${templateName}`,
};

export const googlePlay: PhoneStore = {
  tag: "[AndroidIAPManager]",
  platform: "android-playstore",
  key: "Android",
  products: "Android products",
  getBundleName: () => services.gameConstants.androidBundleName,
  buildReceipt: ({ id, orderId, signature }, receipt) =>
    receipt &&
    JSON.stringify({
      Store: "GooglePlay",
      TransactionID: orderId || id,
      Payload: JSON.stringify({ json: receipt, signature }),
    }),
  describeReceipt: ({ signature }, receipt) => `hasJson=${Boolean(receipt)} hasSig=${Boolean(signature)}`,
  recordsAttempts: true,
  logLevel: "Warn",
  describeVerified: (templateName, transactionId) =>
    `purchase VERIFIED for ${templateName} tx=${transactionId}`,
};
