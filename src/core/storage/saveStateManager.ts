import { create, toBinary } from "@bufbuild/protobuf";
import { runtime } from "../../platform/runtime";
import { fromBytes } from "../../schema/forms";
import { type SaveState, SaveStateSchema } from "../../schema/generated/storage_pb";
import { timestampFromMs } from "../../schema/timestamp";
import { Log } from "../log";
import { pause } from "../pause";
import { Stats, StatsAction, StatsProp } from "../stats/stats";
import type { TimeManager } from "../timeManager";
import { addressForLog } from "../transport";
import { FINGERPRINT_BYTES, fingerprintOf } from "./fingerprint";
import { type DesiredUrl, desireUrl, type SignedUrlsAnswer, type StorageUrl } from "./signedUrls";

const UPLOAD_MAX_ATTEMPTS = 3;
const UPLOAD_BACKOFF_BASE_MS = 250;
const UPLOAD_TIMEOUT_MS = 15_000;
const READ_TIMEOUT_MS = 30_000;

/** Who signs addresses. */
interface Signer {
  getSignedUrls(urls: DesiredUrl[]): Promise<SignedUrlsAnswer>;
}

type Purpose = "read" | "write" | "archive";

interface StoreFailure {
  /** Missing when no answer came. */
  status?: number;
  message: string;
}

/** Successful without a state while nothing was saved yet. */
type ReadResult =
  { successful: true; state?: SaveState } | { successful: false; state?: undefined; failure: StoreFailure };

const noAddress: ReadResult = { successful: false, failure: { message: "no address" } };

interface Upload {
  state: SaveState;
  /** As it was sent. */
  length: number;
}

type MayReplace = (current?: SaveState) => boolean;

/** Reads and writes the saves in the cloud. Every failure is an answer, none is thrown. */
export class SaveStateManager {
  private signer!: Signer;
  private appVersion = "";
  private blobNames: string[] = [];
  private archiveSuffix = "";
  private readonly urls = {
    read: new Map<string, StorageUrl>(),
    write: new Map<string, StorageUrl>(),
    archive: new Map<string, StorageUrl>(),
  };
  /** The last that arrived, by blob. */
  private readonly uploaded = new Map<string, Upload>();
  /** Not every store gives a part of what it holds, nor lets every browser ask for one. Unknown at first. */
  private givesParts?: boolean;
  timeManager!: TimeManager;

  async init(signer: Signer, appVersion: string, time: TimeManager, blobNames: string[]): Promise<boolean> {
    this.signer = signer;
    this.appVersion = appVersion;
    this.timeManager = time;
    this.blobNames = blobNames;
    const today = time.localNow;
    this.archiveSuffix = `Archive-${today.getFullYear()}-${today.getMonth() + 1}-${today.getDate()}`;
    if (!(await this.requestUrls())) return false;
    Log.Info("[SaveStateManager] initialized");
    return true;
  }

  /** What the store holds now. While that is the last upload from here, reading its end is enough to know. */
  async fetch(blobName: string): Promise<ReadResult> {
    const url = this.urls.read.get(blobName);
    if (!url) {
      Log.Warn(`[SaveState] no read url for blob: ${blobName}`);
      return noAddress;
    }
    const uploaded = this.givesParts === false ? undefined : this.uploaded.get(blobName);
    if (uploaded && (await isStillThere(uploaded, url))) {
      this.givesParts = true;
      return { successful: true, state: uploaded.state };
    }
    const answer = await read(url, blobName);
    // The end of it was there too, but the store didn't give it.
    if (uploaded && answer.state && isSameSave(answer.state, uploaded.state)) this.givesParts ??= false;
    // An address that has expired finds nothing, whatever is there.
    if (answer.state || !this.hasExpired(url)) return answer;
    return (await this.requestUrls()) ? read(this.urls.read.get(blobName)!, blobName) : noAddress;
  }

  /** Before each attempt `mayReplace` sees what the store holds. */
  async save(blobName: string, payload: Uint8Array, mayReplace?: MayReplace): Promise<boolean> {
    if (this.urls.write.has(blobName)) return this.upload("write", blobName, payload, mayReplace);
    Log.Warn(`[SaveState] no write url for blob: ${blobName}`);
    return false;
  }

  /** A copy for today, which later saves leave alone. */
  async archive(blobName: string, payload: Uint8Array): Promise<boolean> {
    const url = this.urls.archive.get(blobName);
    if (!url) {
      const available = [...this.urls.archive.keys()].join(", ");
      Log.Warn(`[SaveState] no archive url for blob: ${blobName} (available: ${available})`);
      return false;
    }
    Log.Info(
      `[SaveState] archive uploading ${payload.length} bytes to ${addressForLog(url.fullUrl).slice(0, 80)}...`,
    );
    return this.upload("archive", blobName, payload);
  }

  private async requestUrls(): Promise<boolean> {
    const wanted = this.blobNames.flatMap((blobName): [Purpose, string, DesiredUrl][] => [
      ["read", blobName, desireUrl("GameSave", "Get", { blobId: blobName })],
      ["write", blobName, desireUrl("GameSave", "Post", { blobId: blobName })],
      ["archive", blobName, desireUrl("GameSave", "Post", { blobId: `${blobName}-${this.archiveSuffix}` })],
    ]);
    const answer = await this.signer.getSignedUrls(wanted.map(([, , url]) => url));
    if (!answer.successful) {
      Log.Warn(`[SaveState] failed to fetch signed urls: ${answer.errorCode}`);
      return false;
    }
    for (const [purpose, blobName, { urlRequestId }] of wanted) {
      this.urls[purpose].set(blobName, answer.storageUrls.get(urlRequestId)!);
    }
    return true;
  }

  /** The game's clock may have stood still while the device slept. */
  private hasExpired({ expiresOn }: StorageUrl): boolean {
    return expiresOn * 1000 <= Math.max(this.timeManager.nowMs, runtime.now());
  }

  private async upload(
    purpose: "write" | "archive",
    blobName: string,
    payLoad: Uint8Array,
    mayReplace?: MayReplace,
  ): Promise<boolean> {
    const state = create(SaveStateSchema, {
      applicationVersion: this.appVersion,
      lastModified: timestampFromMs(this.timeManager.nowMs),
      payLoad,
    });
    for (let attempt = 1; ; attempt++) {
      const outcome = await this.attempt(purpose, blobName, state, mayReplace);
      if (outcome === "arrived") return true;
      if (outcome === "called off") return false;
      const { status, message } = outcome;
      const count = `(attempt ${attempt}/${UPLOAD_MAX_ATTEMPTS})`;
      Log.Warn(
        status === undefined
          ? `[SaveState] upload error for ${blobName} ${count}: ${message}`
          : `[SaveState] upload failed for ${blobName} ${count}: HTTP ${status} - ${message}`,
      );
      // The status doesn't tell: the store's refusal may come without the headers that let the page read it.
      const isRenewed = this.hasExpired(this.urls[purpose].get(blobName)!) && (await this.requestUrls());
      if (attempt === UPLOAD_MAX_ATTEMPTS || (isFinal(status) && !isRenewed)) {
        countFailure(blobName, outcome);
        return false;
      }
      const wait = UPLOAD_BACKOFF_BASE_MS * 2 ** (attempt - 1);
      await pause(wait + runtime.random() * wait);
    }
  }

  private async attempt(
    purpose: "write" | "archive",
    blobName: string,
    state: SaveState,
    mayReplace?: MayReplace,
  ): Promise<"arrived" | "called off" | StoreFailure> {
    if (mayReplace) {
      const current = await this.fetch(blobName);
      if (!current.successful) return current.failure;
      if (!mayReplace(current.state)) return "called off";
      // An earlier attempt may have arrived though its answer got lost.
      if (current.state && isSameSave(current.state, state)) return "arrived";
    }
    const content = toBinary(SaveStateSchema, state);
    const failure = await put(this.urls[purpose].get(blobName)!, content);
    if (failure) return failure;
    if (purpose === "write") this.uploaded.set(blobName, { state, length: content.length });
    return "arrived";
  }
}

const isSameSave = (one: SaveState, other: SaveState) =>
  fingerprintOf(one.payLoad) === fingerprintOf(other.payLoad);

/** Past every cache. */
async function get({ fullUrl }: StorageUrl, headers?: HeadersInit) {
  const askedAt = runtime.now();
  const answer = await runtime.fetch(fullUrl, {
    cache: "no-store",
    headers,
    signal: AbortSignal.timeout(READ_TIMEOUT_MS),
  });
  const content = new Uint8Array(await answer.arrayBuffer());
  // The time-out stands still while a phone sleeps. What it hears then was true before.
  if (runtime.now() - askedAt > READ_TIMEOUT_MS) throw new Error("the answer is old");
  return { status: answer.status, ok: answer.ok, content };
}

/** Asks for the end alone, which is that of its payload. */
async function isStillThere({ state, length }: Upload, url: StorageUrl): Promise<boolean> {
  try {
    const { ok, content } = await get(url, { Range: `bytes=${length - FINGERPRINT_BYTES}-` });
    return ok && fingerprintOf(content) === fingerprintOf(state.payLoad);
  } catch {
    return false;
  }
}

async function read(url: StorageUrl, blobName: string): Promise<ReadResult> {
  try {
    const { status, ok, content } = await get(url);
    if (status === 403) return { successful: true };
    if (!ok) {
      Log.Warn(`[SaveState] fetch failed for ${blobName}: HTTP ${status}`);
      return { successful: false, failure: { status, message: "" } };
    }
    if (content.length === 0) return { successful: true };
    return { successful: true, state: fromBytes(SaveStateSchema, content) };
  } catch (error) {
    const message = withoutSignature(String(error), url);
    Log.Warn(`[SaveState] fetch error for ${blobName}: ${message}`);
    return { successful: false, failure: { message } };
  }
}

const countFailure = (blobName: string, { status, message }: StoreFailure) =>
  Stats.Count(StatsAction.save_state_failed, {
    [StatsProp.name]: blobName,
    ...(status === undefined ? {} : { [StatsProp.status]: status }),
    [StatsProp.failure_kind]: status === undefined ? "network" : "http",
    [StatsProp.message]: message.slice(0, 200),
  });

/** A store that is busy, broken or out of reach may take it later. */
const isFinal = (status?: number) => status !== undefined && status < 500 && status !== 429;

async function put(url: StorageUrl, content: Uint8Array): Promise<StoreFailure | undefined> {
  try {
    const answer = await runtime.fetch(url.fullUrl, {
      method: "PUT",
      headers: { "Content-Type": "application/binary", ...url.metadata },
      body: content as Uint8Array<ArrayBuffer>,
      signal: AbortSignal.timeout(UPLOAD_TIMEOUT_MS),
    });
    if (answer.ok) return undefined;
    return { status: answer.status, message: withoutSignature(await answer.text(), url) };
  } catch (error) {
    return { message: withoutSignature(String(error), url) };
  }
}

/** Stores like to repeat the address, or parts of it, in what they say. */
function withoutSignature(text: string, { fullUrl }: StorageUrl): string {
  const secrets = [...new URLSearchParams(fullUrl.slice(addressForLog(fullUrl).length)).values()]
    .flatMap((value) => [value, encodeURIComponent(value)])
    .filter((value) => value.length >= 16);
  return secrets.reduce((masked, secret) => masked.replaceAll(secret, "***"), text);
}
