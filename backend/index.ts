import type { IncomingMessage, ServerResponse } from "node:http";
import type { TLSSocket } from "node:tls";
import { bidFloorService } from "./bidFloors";
import { readContentFile } from "./content";
import { discoveryService } from "./discovery";
import { identityService } from "./identity";
import { ordersService } from "./orders";
import { Seal } from "./seal";
import { type Call, Refusal, type Service } from "./service";
import { socialService } from "./social/service";
import { accessBlob, storageService } from "./storage";
import { Store } from "./store";
import type { World } from "./world";

export interface BackendOptions {
  /** Holds the whole state. A folder that does not exist yet is a fresh world. */
  dataDir: string;
  /** Where the content builder writes; "/Assets/..." is delivered from here. */
  contentDir?: string;
  /** Unix milliseconds. */
  now?: () => number;
  random?: () => number;
}

export interface RequestHandler {
  (req: IncomingMessage, res: ServerResponse, next?: () => void): void;
  close(): Promise<void>;
}

interface Answer {
  status: number;
  type?: string;
  content?: string | Uint8Array;
  headers?: Record<string, string>;
}

const MAX_BODY_BYTES = 8 * 1024 * 1024;

/**
 * The game's backend as a handler for Node's http server or a Connect chain. It speaks of itself under the
 * address that the caller used, so it needs to know neither host nor port.
 */
export function createBackend(options: BackendOptions): RequestHandler {
  const now = options.now ?? Date.now;
  const store = new Store(options.dataDir);
  const world: World = { store, seal: new Seal(store, now), now, random: options.random ?? Math.random };
  const contentDir = options.contentDir ?? "dist-content";
  const services = new Map<string, Service>([
    ["/Discover", discoveryService(world)],
    ["/Identity", identityService(world)],
    ["/Storage", storageService(world)],
    ["/Orders", ordersService(world)],
    ["/SocialCompressed", socialService(world)],
    ["/RTBF", bidFloorService()],
  ]);

  async function answer(req: IncomingMessage, url: URL): Promise<Answer | undefined> {
    const service = services.get(url.pathname);
    if (service) {
      const call = {
        raw: await readBody(req),
        query: url.searchParams,
        headers: req.headers,
        origin: originOf(req),
      };
      const content = JSON.stringify(callService(store, service, call));
      return { status: 200, type: "application/json", content };
    }
    if (url.pathname === "/blobs") {
      const grant = url.searchParams.get("grant") ?? "";
      return cutTo(req.headers.range, accessBlob(world, req.method ?? "", grant, await readBody(req)));
    }
    if (url.pathname.startsWith("/Assets/")) {
      const content = await readContentFile(contentDir, url.pathname);
      return content ? { status: 200, type: "application/zip", content } : { status: 404 };
    }
    return undefined;
  }

  const handle = async (req: IncomingMessage, res: ServerResponse, next?: () => void) => {
    let result: Answer | undefined;
    try {
      result = await answer(req, new URL(req.url ?? "/", "http://backend"));
    } catch (error) {
      console.error("[Backend]", error);
      result = { status: 500 };
    }
    if (!result && next) return next();
    const { status, type = "application/octet-stream", content, headers } = result ?? { status: 404 };
    res.writeHead(status, { "Content-Type": type, "Cache-Control": "no-store", ...headers }).end(content);
  };
  return Object.assign(handle, { close: () => store.close() });
}

/** Of the ranges that callers may ask for, the game needs those that go on to the end. */
function cutTo(range = "", answer: { status: number; content?: Buffer }): Answer {
  const { content } = answer;
  const start = Number(/^bytes=(\d+)-$/.exec(range)?.[1]);
  if (!content || !(start < content.length)) return answer;
  const headers = { "Content-Range": `bytes ${start}-${content.length - 1}/${content.length}` };
  return { status: 206, content: content.subarray(start), headers };
}

/** Refusals are ordinary answers: the game takes any other HTTP status for a time-out. */
function callService(store: Store, service: Service, call: Call): object {
  try {
    return { Successful: true, ErrorCode: 0, ...store.transaction(() => service(call)) };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return { Successful: false, ErrorCode: error.code, ...error.content };
  }
}

async function readBody(req: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of req) {
    size += chunk.length;
    if (size > MAX_BODY_BYTES) throw new Error("request body too large");
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

/** Proxies say what the caller used: each that was passed adds its own after it. */
function originOf({ headers, socket }: IncomingMessage): string {
  const first = (name: string) =>
    String(headers[name] ?? "")
      .split(",", 1)[0]
      ?.trim();
  const scheme = first("x-forwarded-proto") || ((socket as TLSSocket).encrypted ? "https" : "http");
  return `${scheme}://${first("x-forwarded-host") || headers.host}`;
}
