/*
 * Runs the whole backend behind a real HTTP server and plays the game's part towards it. A test
 * starts it, lets `newGuest` create an account and then acts through the guest, whose requests all
 * go back through `post`. `origin` is empty until `start` has run, and `close` comes last because
 * it deletes the data.
 */
import { createHash } from "node:crypto";
import { mkdtempSync, rmSync } from "node:fs";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createBackend, type RequestHandler } from "./index";
import { localSettings } from "./localSettings";
import { DAY } from "./world";

// biome-ignore lint/suspicious/noExplicitAny: tests read answers as the game would, member by member
export type Answer = any;

/** A backend on a real port, with a clock that the test moves and a data folder that outlives restarts. */
export class TestBackend {
  time = Date.parse("2026-01-05T09:00:00Z"); // a Monday
  origin = "";
  private server?: Server;
  private backend?: RequestHandler;
  private readonly dataDir = mkdtempSync(join(tmpdir(), "backend-"));

  constructor(private readonly contentDir?: string) {}

  async start(): Promise<this> {
    const { dataDir, contentDir } = this;
    // The clock is read anew at each call, so `passDays` also moves a backend that is already
    // running.
    this.backend = createBackend({ dataDir, contentDir, now: () => this.time });
    this.server = createServer(this.backend);
    // Port 0 lets the system pick a free port, so the address is known only after listening and
    // may differ after a restart.
    await new Promise<void>((resolve) => this.server!.listen(0, "127.0.0.1", resolve));
    this.origin = `http://127.0.0.1:${(this.server.address() as AddressInfo).port}`;
    return this;
  }

  async restart(): Promise<void> {
    await this.stop();
    await this.start();
  }

  async stop(): Promise<void> {
    // Connections that `fetch` keeps alive would otherwise hold the old server open.
    this.server?.closeAllConnections();
    this.server?.close();
    await this.backend?.close();
  }

  async close(): Promise<void> {
    await this.stop();
    rmSync(this.dataDir, { recursive: true });
  }

  /**
   * `DAY` is in seconds and the clock in milliseconds: 7 days add 604,800,000.
   */
  passDays(days: number): void {
    this.time += days * DAY * 1000;
  }

  /**
   * A string is sent as it is, because a signature covers the exact text. Any status but 200 comes
   * back as `{ status }`, without the body.
   */
  async post(path: string, body: object | string, headers: Record<string, string> = {}): Promise<Answer> {
    const text = typeof body === "string" ? body : JSON.stringify(body);
    const response = await fetch(this.origin + path, { method: "POST", body: text, headers });
    return response.status === 200 ? response.json() : { status: response.status };
  }

  identity(action: string, body: object): Promise<Answer> {
    return this.post(`/Identity?Action=${action}`, { appId: 417, ...body });
  }

  async newGuest(): Promise<Guest> {
    const deviceKey = crypto.randomUUID();
    const { Account } = await this.identity("CreateAccount", {
      credentials: [{ credentialType: 1, credentialKey: deviceKey }],
    });
    return new Guest(this, deviceKey, Account);
  }
}

export class Guest {
  readonly id: number;
  readonly userToken: string;
  readonly gameToken: string;

  constructor(
    private readonly world: TestBackend,
    readonly deviceKey: string,
    readonly account: Answer,
  ) {
    this.id = account.gameAccounts[0].GameAccountId;
    this.userToken = account.sessionToken;
    this.gameToken = account.gameAccounts[0].sessionToken;
  }

  /** `action` as "Init" or "Match/FindMatch". */
  social(action: string, body: object = {}): Promise<Answer> {
    // "Match/FindMatch" becomes `Action=Match&MatchAction=FindMatch`, and "Init" just
    // `Action=Init`.
    const [name, part] = action.split("/");
    // `body` comes last, so a test can replace the platform or the token.
    const text = JSON.stringify({ Platform: "web", GameSessionToken: this.gameToken, ...body });
    const signature = createHash("md5").update(`${text}:${localSettings.signingConstant}`).digest("hex");
    return this.world.post(`/SocialCompressed?Action=${name}${part ? `&${name}Action=${part}` : ""}`, text, {
      "Session-Id": signature.toUpperCase(),
    });
  }

  /**
   * An address for "Post" is granted for the method PUT, and one for "Get" for GET.
   */
  async savedUrl(action: "Get" | "Post", blobId = "PlayerState-11"): Promise<string> {
    const wanted = {
      BlobName: "GameSave",
      Action: action,
      UrlRequestId: "request",
      MetaData: {},
      BlobId: blobId,
    };
    const answer = await this.world.post("/Storage?Action=GenerateSignedUrl", {
      GameSessionToken: this.gameToken,
      RequestedUrls: [wanted],
    });
    return answer.Urls[0].FullUrl;
  }
}
