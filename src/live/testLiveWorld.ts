import { type Guest, TestBackend } from "../../backend/testBackend";
import { encodeContent } from "../../content/archive";
import { readEntries } from "../../content/entries";
import { sources } from "../../content/sources";
import { provide, services } from "../core/services";
import { buildSettings } from "../core/settings/buildSettings";
import { replaceService } from "../platform/replaceService";
import { runtime } from "../platform/runtime";
import { storageOn } from "../platform/testStorage";
import { webStorage } from "../platform/webStorage";
import type { PlayerCommand } from "../schema/generated/game_pb";
import { executeCommand } from "../simulation/commandTable";
import { gameState } from "../simulation/gameState";
import { reportedGrants } from "../simulation/grants";
import { startTestWorld } from "../simulation/testWorld";
import { EventManager } from "./events/eventManager";
import { LeagueManager } from "./leagues/leagueManager";
import { MatchManager } from "./matches/matchManager";
import type { InitAnswer } from "./social/profileCommands";
import { SocialManager } from "./social/socialManager";

const content = encodeContent(readEntries(sources), 0);

type Network = (action: string, send: () => Promise<Response>) => Promise<Response>;

export const goodNetwork: Network = (_, send) => send();

/** Everything arrives, and no answer comes back. */
export const oneWayNetwork: Network = async (_, send) => {
  await send();
  throw new Error("connection lost");
};

/**
 * Slow by up to so many milliseconds each way, so that answers overtake each other. Every third request fails: one
 * time it never arrives, the other time its answer gets lost.
 */
export function badNetwork(delayMs: number): Network {
  let asked = 0;
  const pause = () => new Promise((resolve) => setTimeout(resolve, Math.random() * delayMs));
  return async (_, send) => {
    const place = ++asked % 6;
    await pause();
    if (place === 3) throw new Error("no connection");
    const answer = await send();
    await pause();
    return place === 0 ? new Response("", { status: 504 }) : answer;
  };
}

/** For tests: the game's live side on real content and the local backend, with a clock and a network in their hands. */
export class LiveWorld {
  readonly backend = new TestBackend();
  /** Stands between the game and its backend. `action` is as "Init" or "Match/FindMatch". */
  network = goodNetwork;
  /** All that was asked, in order. */
  requests: string[] = [];
  guest!: Guest;
  /** What the device keeps. */
  readonly disk = new Map<string, string>();
  private readonly undo: (() => void)[] = [];

  async start(): Promise<void> {
    await this.backend.start();
    const { fetch } = runtime;
    this.undo.push(
      replaceService(buildSettings, { baseEndpoint: this.backend.origin }),
      replaceService(webStorage, storageOn(this.disk)),
      replaceService(runtime, {
        fetch: (url, options) => {
          const { searchParams } = new URL(url);
          const action = [...searchParams.values()].join("/");
          this.requests.push(action);
          return this.network(action, () => fetch(url, options));
        },
      }),
    );
  }

  close(): Promise<void> {
    for (const restore of this.undo.splice(0)) restore();
    return this.backend.close();
  }

  async newPlayer(): Promise<InitAnswer> {
    this.guest = await this.backend.newGuest();
    startTestWorld();
    runtime.now = () => this.backend.time;
    services.content.deserializeContentSet(content);
    const enqueue = async (command: PlayerCommand) =>
      executeCommand(command, {
        player: gameState.player,
        currentTime: services.time.now,
        header: command.header,
      });
    const payDebt = async (_: string, command: PlayerCommand) => reportedGrants(await enqueue(command));
    provide("simulation", { enqueue, payDebt } as never);
    return this.enter();
  }

  /** The game starts; what it kept in memory is gone. */
  async enter(): Promise<InitAnswer> {
    const { gameToken, userToken } = this.guest;
    provide("social", new SocialManager());
    const answer = await services.social.init({
      appId: 417,
      gameSessionToken: gameToken,
      userSessionToken: userToken,
      appVersion: "1.0.0",
      deviceId: "device",
      deviceLanguage: "en-US",
      platform: "web",
      clientMeta: "",
      level: 0,
    });
    provide("match", new MatchManager());
    await services.match.init(services.social, answer.rawResponse);
    provide("league", new LeagueManager());
    await services.league.init(services.social, answer.rawResponse);
    provide("events", new EventManager());
    await services.events.init(services.social, answer.rawResponse);
    return answer;
  }
}
