/*
 * Holds the session and fetches signed addresses for it, a set at a time or singly. `init` has to
 * run before anything else, since each request carries the session. `initSaveStateManager` then
 * hands this manager to a new `SaveStateManager`.
 */
import { Log } from "../log";
import type { TimeManager } from "../timeManager";
import { getServiceUrl, postServiceCommand } from "../transport";
import { SaveStateManager } from "./saveStateManager";
import {
  type DesiredUrl,
  desireUrl,
  GetSignedUrlsCommand,
  type SignedUrlAction,
  type SignedUrlsAnswer,
  StorageErrorCodes,
  type StorageSession,
  type StorageUrl,
} from "./signedUrls";

/**
 * Extends the type alone; nothing is registered at run time.
 */
declare module "../services" {
  interface Services {
    storage: StorageManager;
  }
}

const errorCodes = {
  requestTimedOut: StorageErrorCodes.RequestTimedOut,
  responseParseError: StorageErrorCodes.ResponseParseError,
};

/** The store in which the player's blobs lie, each reached by signed addresses. */
export class StorageManager {
  private session!: StorageSession;
  /** There once `initSaveStateManager` was called. */
  saveState!: SaveStateManager;
  initialized = false;

  init(session: StorageSession): void {
    this.session = session;
    this.initialized = true;
    Log.Info("[StorageManager] initialized");
  }

  /** False when the storage service gave no addresses for these blobs. */
  initSaveStateManager(time: TimeManager, blobNames: string[]): Promise<boolean> {
    // Assigned before the addresses are there, so `saveState` exists even if the result is false.
    // A further call replaces it.
    this.saveState = new SaveStateManager();
    return this.saveState.init(this, this.session.appVersion, time, blobNames);
  }

  async getSignedUrls(urls: DesiredUrl[]): Promise<SignedUrlsAnswer> {
    const command = new GetSignedUrlsCommand(this.session, urls);
    const result = await postServiceCommand(getServiceUrl("storage"), command, errorCodes, "[Storage]");
    // A failure keeps its code but loses its addresses, even if the service sent them all along
    // with a refusal.
    return result.successful && result.response
      ? { ...result.response, errorCode: StorageErrorCodes.OK }
      : { successful: false, errorCode: result.errorCode, storageUrls: new Map() };
  }

  async getSignedUrl(
    blobName: string,
    action: SignedUrlAction,
    options?: Parameters<typeof desireUrl>[2],
  ): Promise<{ successful: boolean; errorCode: number; storageUrl?: StorageUrl }> {
    // Kept because its request id is the key to the answer. After a failure the map is empty and
    // `storageUrl` is undefined.
    const url = desireUrl(blobName, action, options);
    const { successful, errorCode, storageUrls } = await this.getSignedUrls([url]);
    return { successful, errorCode, storageUrl: storageUrls.get(url.urlRequestId) };
  }
}
