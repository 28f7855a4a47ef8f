import { Capacitor, registerPlugin } from "@capacitor/core";

/** A device's knowledge of its accounts, as apps of the same maker pass it to each other. */
export interface IdentityEnvelope {
  blob: string;
  /** Whether the account in use can be reached from another device too. */
  hasLinkedCredential: boolean;
  /** Device time in milliseconds. */
  lastActiveAt: number;
  /** The app that published it. */
  sourcePackage?: string;
}

export interface IdentityBridge {
  /** Everything published on this phone, our own part included. */
  queryAllSiblings(): Promise<{ candidates: IdentityEnvelope[] }>;
  publish(envelope: IdentityEnvelope): Promise<void>;
  clearPublished(): Promise<void>;
}

const PLUGIN = "ZembrakIdentity";

/** The maker's own plugin, through which their apps on one Android phone know each other's player. */
export const siblingApps = {
  isAvailable: () => Capacitor.isPluginAvailable(PLUGIN),
  connect: (): IdentityBridge => registerPlugin<IdentityBridge>(PLUGIN),
};
