/*
 * Runs one match scene on a bare page, with buttons in place of the usual screens. The URL picks a
 * prepared match, the dice and the variants; the services start first, then the match goes on
 * `window` and the scene is mounted on it. From there nearly everything passes through match
 * events: the buttons emit them, and the answers land in the signals that the page draws from.
 * Closing and opening again builds a new match from the same address.
 */
import { signal } from "@preact/signals";
import { render } from "preact";
import { ContentManager } from "../../core/content/contentManager";
import { Preferences } from "../../core/preferences";
import { provide, services } from "../../core/services";
import { HapticsManager } from "../../core/sound/hapticsManager";
import { SoundManager } from "../../core/sound/soundManager";
import { Loc } from "../../core/texts/loc";
import { TimeManager } from "../../core/timeManager";
import { KnownETs } from "../../schema/knownTemplates";
import "../../ui/base.css";
import { gameState } from "../../simulation/gameState";
import { Player } from "../../simulation/player";
import { RequirementManager } from "../../simulation/requirements";
import { SimulationManager } from "../../simulation/simulationManager";
import { emitMatchEvent, type MatchEvents, onMatchEvent, type PlayButtons } from "../events";
import type { MatchShipPlacement } from "../rules/fleet";
import { getMatchConfig } from "../rules/matchConfig";
import { commitFleet, getRemainingOwnShipCells } from "../rules/matchFleets";
import { createMatchGameState, type MatchGameState } from "../rules/matchState";
import { applyScan, resolveScan } from "../rules/powerups";
import { fireShot } from "../rules/shots";
import { FtueEventBus } from "../tutorial/eventBus";
import { FtueManager } from "../tutorial/manager";
import styles from "./preview.module.css";
import { layTable, type MatchCanvas, mountGameScene } from "./table";

// The match scene without the screens around it. For the development server only: /match.html?state=middle
// Further parameters: dice (a template's name), level, shots (0 to 2), direct (1).

const ME = 1;
const BOT = 2;
const address = new URLSearchParams(location.search);

/**
 * Both sides get this fleet, and Deploy sends it too. The cells shot at in `matches` are chosen to
 * fit it, so moving a ship changes what those shots hit.
 */
const fleet: MatchShipPlacement[] = [
  { size: 4, row: 1, col: 2, orientation: "horizontal" },
  { size: 3, row: 3, col: 1, orientation: "vertical" },
  { size: 2, row: 3, col: 4, orientation: "horizontal" },
  { size: 1, row: 6, col: 6, orientation: "horizontal" },
];

/**
 * Each cell is two digits, row then column: "34" is row 3, column 4. Only indexes from 0 to 9 can
 * be written this way.
 */
function shoot(state: MatchGameState, shooter: number, cells: string): void {
  for (const cell of cells.split(" ")) {
    fireShot(state, shooter, { row: Number(cell[0]), col: Number(cell[1]) }, getMatchConfig(), Date.now());
  }
}

function startMatch(): MatchGameState {
  const state = createMatchGameState("preview", ME, BOT);
  for (const id of [ME, BOT]) commitFleet(state, id, fleet, getMatchConfig());
  return state;
}

/**
 * Functions rather than finished states, since a match changes as it is played and each opening
 * needs a fresh one. The `state` parameter must be one of these keys.
 */
const matches: Record<string, () => MatchGameState> = {
  // No fleet is committed yet, so the match still needs the one that Deploy sends.
  setup: () => createMatchGameState("preview", ME, BOT),
  start: startMatch,
  middle() {
    const state = startMatch();
    // 34 and 35 sink the ship of size 2, 12 and 13 hit the one of size 4, 41 hits the one of size
    // 3, and the other four fall into water.
    shoot(state, ME, "12 13 24 56 65 34 35 41 62");
    // Scanned after the shots, when cells 14 and 15 of the long ship in row 1 are still unhit.
    applyScan(state, ME, resolveScan(state, ME, "row", 1));
    // 31, 41 and 51 sink the ship of size 3, and 12 damages the longest one.
    shoot(state, BOT, "31 41 51 12 22 55 63 36");
    return state;
  },
  /** Each side has one cell left. */
  last() {
    const state = startMatch();
    for (const [shooter, target] of [
      [ME, BOT],
      [BOT, ME],
    ] as const) {
      // The fleet covers 4 + 3 + 2 + 1 = 10 cells. Leaving out the first gives nine shots, so one
      // more hit decides the match for either side.
      const cells = getRemainingOwnShipCells(state, target).slice(1);
      shoot(state, shooter, cells.map(({ row, col }) => `${row}${col}`).join(" "));
    }
    return state;
  },
};

/**
 * Null while no scene is mounted, which also turns the last button from Close to Open.
 */
const canvas = signal<MatchCanvas | null>(null);
const buttons = signal<Partial<MatchEvents["btnState"]>>({});
const status = signal("");

async function startServices(): Promise<void> {
  const content = new ContentManager();
  provide("time", new TimeManager());
  provide("preferences", new Preferences());
  provide("content", content);
  provide("requirements", new RequirementManager());
  provide("sounds", new SoundManager());
  provide("haptics", new HapticsManager());
  provide("ftueEvents", new FtueEventBus());
  provide("experiments", {
    // Any key but "shots_per_turn" is answered from `direct`. A missing parameter is null, which
    // `Number` makes 0.
    getVariant: (key: string) => Number(address.get(key === "shots_per_turn" ? "shots" : "direct")),
  } as never);
  await Promise.all([Loc.load(), content.init()]);

  gameState.player = Player.create(ME, new Date());
  const { player } = gameState;
  player.grantResource(KnownETs.PremiumCurrency, 500);
  // Needs the content loaded above. A name that resolves to nothing gives 0, the same id that
  // `readDiceSkin` falls back to.
  const dice = content.resolveEntityId(address.get("dice") ?? "") ?? 0;
  const cosmetics = player.ensureCosmeticsState();
  cosmetics.equippedTileEtid = dice;
  // `readDiceSkin` looks up the level under the equipped id, so both must use the same one: with
  // level=3 the dice are drawn at upgrade level 3.
  Object.assign(cosmetics.tileStates, { [dice]: { level: Number(address.get("level")) } });

  const simulation = new SimulationManager();
  simulation.persistenceEnabled = false;
  provide("simulation", simulation);
  provide("ftue", new FtueManager());
  services.initialized = true;
}

async function open(): Promise<void> {
  // Set before the table is laid, so the match is in place by the time the scene is created.
  window.__matchGameState = matches[address.get("state") ?? "start"]!();
  window.__matchPlayerIds = { myId: ME, opponentId: BOT };
  canvas.value = mountGameScene(await layTable(), document.getElementById("canvas")!);
}

function close(): void {
  canvas.value?.destroy();
  canvas.value = null;
}

/**
 * An undefined `enabled` counts as true, so a button is disabled only by an explicit false.
 */
const Send = ({ label, enabled = true, send }: { label: string; enabled?: boolean; send(): void }) => (
  <button type="button" disabled={!enabled} onClick={send}>
    {label}
  </button>
);

/**
 * `fromButton` makes the listener in `playHud` return at once, so no pointer is followed and the
 * button sends the end itself.
 */
const bomb = { x: 0, y: 0, pointerId: 1, fromButton: true };

const Preview = () => {
  const { phase } = buttons.value;
  // These fields belong to the play phase; in others they may be undefined. A cost of 0 leaves the
  // label without a number.
  const { roll, reroll, pass, cost, swaps, opponent } = buttons.value as Partial<PlayButtons>;
  const isFree = phase === "play" && !opponent;
  return (
    <main class={styles.page}>
      <div id="canvas" class={styles.canvas} />
      <p class={styles.status}>{status.value && Loc.get("Game", status.value)}</p>
      <nav class={styles.panel}>
        <Send
          label="Deploy"
          enabled={phase === "setup"}
          send={() => emitMatchEvent("commitFleetClick", { placements: fleet })}
        />
        <Send label="Roll" enabled={roll} send={() => emitMatchEvent("rollClick")} />
        <Send label={`Re-roll ${cost || ""}`} enabled={reroll} send={() => emitMatchEvent("rerollClick")} />
        <Send label="Swap" enabled={reroll && !!swaps} send={() => emitMatchEvent("swapClick")} />
        <Send label="Swap expired" send={() => emitMatchEvent("refreshSwapState")} />
        <Send label="Pass" enabled={pass} send={() => emitMatchEvent("passClick")} />
        <Send label="Scan" enabled={isFree} send={() => emitMatchEvent("scanClick")} />
        <Send
          label="Scan row 1"
          send={() => emitMatchEvent("scanTargetSelected", { direction: "row", index: 1 })}
        />
        <Send label="Repair" enabled={isFree} send={() => emitMatchEvent("repairClick")} />
        <Send
          label="Bomb"
          send={() => {
            emitMatchEvent("bombDragStart", bomb);
            emitMatchEvent("bombDragEnd", { ...bomb, wasTap: true });
          }}
        />
        <Send label="Win" send={() => canvas.value?.winPerfectly()} />
        <Send label="Pause" send={() => canvas.value?.setPaused(true)} />
        <Send label="Resume" send={() => canvas.value?.setPaused(false)} />
        <Send label={canvas.value ? "Close" : "Open"} send={() => (canvas.value ? close() : open())} />
      </nav>
    </main>
  );
};

/** Stands in for the HUD: submits turns, and lets a bomb be dragged over the board. */
function playHud(): void {
  onMatchEvent("btnState", (state) => {
    buttons.value = state;
  });
  onMatchEvent("statusText", ({ key = "" }) => {
    status.value = key;
  });
  // No turn is sent anywhere. The answer simply follows after 300 ms, for whatever waits on
  // `turnProgressDone`.
  onMatchEvent("playerTurnComplete", () => {
    setTimeout(() => emitMatchEvent("turnProgressDone"), 300);
  });
  onMatchEvent("bombDragStart", ({ fromButton }) => {
    if (fromButton) return;
    const drag = ({ clientX: x, clientY: y }: PointerEvent) => emitMatchEvent("bombDragMove", { x, y });
    // On the window, so the drag goes on when the pointer leaves the canvas.
    window.addEventListener("pointermove", drag);
    window.addEventListener(
      "pointerup",
      ({ clientX: x, clientY: y }) => {
        // `once` removes only the release listener. Without this line every later movement would
        // still emit `bombDragMove`.
        window.removeEventListener("pointermove", drag);
        emitMatchEvent("bombDragEnd", { x, y, wasTap: false, fromButton });
      },
      { once: true },
    );
  });
}

/** For scripts that drive this page. */
Object.assign(window, { preview: { open, close } });

// The order matters: laying the table reads the player and the content, the listeners must be
// there before the scene's first events, and `open` looks for the canvas element that `render`
// creates.
await startServices();
playHud();
render(<Preview />, document.getElementById("app")!);
await open();
