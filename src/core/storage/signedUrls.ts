/*
 * Asks the storage service for signed addresses and checks the answer before it is used.
 * `desireUrl` gives each wish a fresh request id, the command sends the wishes, and
 * `parseResponse` matches the returned records to them by that id. A record passes through
 * `parseStorageUrl` and `faultOf` first, and a single bad one discards the whole answer. The
 * command keeps its wishes, so the ids it sent are the ids it checks against.
 */
import { device } from "../../platform/device";
import { randomUuid } from "../../platform/runtime";
import { Log } from "../log";
import { isJson, type Json, recordReader, safeBool, safeDict, safeNumber, safeString } from "../records";
import type { ServiceAnswer, ServiceCommand } from "../transport";

export enum StorageErrorCodes {
  OK = 0,
  UnknownError = 1000,
  RequestTimedOut = 1001,
  ResponseParseError = 1003,
  UnknownSignedUrlInResponse = 2001,
  MissingSignedUrl = 2002,
}

/** "Post" allows writing, which is then done by PUT. */
export type SignedUrlAction = "Get" | "Post";

export interface DesiredUrl {
  action: SignedUrlAction;
  /** The kind of blob, for example "GameSave". */
  blobName: string;
  /**
   * Left out of the request when absent or empty, as is `subjectId`.
   */
  blobId?: string;
  subjectId?: string;
  /** Ties the answer to the request. */
  urlRequestId: string;
  metadata: Record<string, string>;
}

/**
 * `faultOf` doesn't check `blobId` and `subjectId`, so a record that lacks them is still accepted.
 */
export interface StorageUrl extends Required<DesiredUrl> {
  fullUrl: string;
  /** Seconds since 1970. */
  expiresOn: number;
}

/** Whose blobs, and from where. */
export interface StorageSession {
  appId: number;
  gameSessionToken: string;
  userSessionToken: string;
  appVersion: string;
  deviceId: string;
  platform: string;
}

export interface SignedUrlsAnswer extends ServiceAnswer {
  /** By request id. */
  storageUrls: Map<string, StorageUrl>;
}

/**
 * The options are spread last, so metadata given there replaces the empty default instead of being
 * merged with it.
 */
export const desireUrl = (
  blobName: string,
  action: SignedUrlAction,
  options: Partial<Pick<DesiredUrl, "blobId" | "subjectId" | "metadata">> = {},
): DesiredUrl => ({ action, blobName, urlRequestId: randomUuid(), metadata: {}, ...options });

export class GetSignedUrlsCommand implements ServiceCommand<SignedUrlsAnswer> {
  readonly actionName = "GenerateSignedUrl";
  readonly mayRepeat = true;

  constructor(
    private readonly session: StorageSession,
    private readonly urls: DesiredUrl[],
  ) {}

  get postBody() {
    const { session } = this;
    return {
      DeviceId: session.deviceId,
      Platform: session.platform,
      AppId: session.appId,
      GameSessionToken: session.gameSessionToken,
      UserSessionToken: session.userSessionToken,
      AppVersion: session.appVersion,
      DeviceModel: device.userAgent,
      RequestedUrls: this.urls.map(({ blobName, action, urlRequestId, metadata, blobId, subjectId }) => ({
        BlobName: blobName,
        Action: action,
        UrlRequestId: urlRequestId,
        MetaData: metadata,
        ...(blobId ? { BlobId: blobId } : {}),
        ...(subjectId ? { SubjectId: subjectId } : {}),
      })),
    };
  }

  /** Exactly one address for each that was asked for, or none at all. */
  parseResponse(body: unknown): SignedUrlsAnswer {
    const answer = body as Json;
    const urls = answer.Urls;
    // The map is empty on each refusal, so a caller can't go on with part of the addresses.
    const refuse = (errorCode: StorageErrorCodes, reason: string): SignedUrlsAnswer => {
      Log.Warn(`[Storage] ${reason}`);
      return { successful: false, errorCode, storageUrls: new Map() };
    };
    // An array passes as well as a keyed object, since only the values are read below.
    if (typeof urls !== "object" || urls === null) {
      return refuse(StorageErrorCodes.MissingSignedUrl, "no Urls in response");
    }
    const sent = new Set(this.urls.map((url) => url.urlRequestId));
    const storageUrls = new Map<string, StorageUrl>();
    for (const record of Object.values(urls)) {
      const url = parseStorageUrl(record);
      if (!url) return refuse(StorageErrorCodes.ResponseParseError, "failed to parse storage url");
      const { urlRequestId, blobName, action } = url;
      if (!sent.has(urlRequestId)) {
        const reason = `unknown url in response: ${urlRequestId} - ${blobName} - ${action}`;
        return refuse(StorageErrorCodes.UnknownSignedUrlInResponse, reason);
      }
      // A second record with the same id overwrites the first and doesn't raise the size. With ids
      // a, b and c sent and a, a, b returned, the size is 2 and the answer is refused as
      // incomplete.
      storageUrls.set(urlRequestId, url);
    }
    // Foreign ids have already been turned away, so equal sizes mean that each id has its address.
    if (storageUrls.size !== sent.size) {
      const reason = `missing signed urls: requested ${sent.size} but got ${storageUrls.size}`;
      return refuse(StorageErrorCodes.MissingSignedUrl, reason);
    }
    // A complete set of addresses doesn't make a success: the service's own verdict and code are
    // passed on.
    return {
      successful: safeBool(answer, "Successful"),
      errorCode: safeNumber(answer, "ErrorCode", StorageErrorCodes.UnknownError),
      storageUrls,
    };
  }
}

const readStorageUrl = recordReader({
  action: [safeString, "Action"],
  blobName: [safeString, "BlobName"],
  blobId: [safeString, "BlobId"],
  subjectId: [safeString, "SubjectId"],
  fullUrl: [safeString, "FullUrl"],
  expiresOn: [safeNumber, "ExpiresOn"],
  urlRequestId: [safeString, "UrlRequestId"],
});

function parseStorageUrl(record: unknown): StorageUrl | null {
  // What isn't a record is read as an empty one, so it ends as a logged fault.
  const json = isJson(record) ? record : {};
  // Values that aren't text are dropped without a fault: `{ "x-blob-type": "Block", size: 3 }`
  // keeps only the first entry.
  const texts = Object.entries(safeDict(json, "MetaData") ?? {}).filter(
    (entry): entry is [string, string] => typeof entry[1] === "string",
  );
  const url = { ...readStorageUrl(json), metadata: Object.fromEntries(texts) } as StorageUrl;
  const fault = faultOf(url);
  if (fault) Log.Warn(`[Storage] ${fault}`);
  return fault ? null : url;
}

/**
 * Gives the first fault found. The texts leave out `fullUrl`, because they are logged and the
 * address carries the signature.
 */
function faultOf(url: StorageUrl): string | undefined {
  if (url.action !== "Get" && url.action !== "Post") return `unknown action: ${url.action}`;
  if (!url.urlRequestId) return "missing UrlRequestId";
  if (!url.fullUrl) return "missing FullUrl";
  if (!url.blobName) return "missing BlobName";
  // Written as a negation so that NaN fails too, which `<= 0` would let through. A time already
  // past is accepted here.
  if (!(url.expiresOn > 0)) return "bad ExpiresOn value";
  return undefined;
}
