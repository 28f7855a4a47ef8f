/*
 * Lays out what the player reads and presses during a match, and chooses by phase and by targeting
 * what of it is there. The parts share one match session from the context and mostly follow its
 * `told` signals, so they hardly pass anything to each other. Two empty boxes in the layout are
 * measured, and their places written to the session's `room` for the canvas. At the start, scripts
 * are looked for before `match.meet()` is called: on mounting, or else when the splash is shown
 * and when it is done.
 */
import { useSignal } from "@preact/signals";
import { useContext, useEffect, useLayoutEffect, useRef } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { UxScriptContext } from "../../schema/generated/game_pb";
import { useHighlight } from "../../ui/FtueHighlightable";
import { isPlayedByKey } from "../../ui/lastPress";
import { isCovered } from "../../ui/modal";
import { FleetSetup } from "../deployment/FleetSetup";
import { GamePageContext, type MatchSession } from "../page/matchSession";
import { getShipPlacements } from "../rules/matchFleets";
import { deserializeMatchGameState } from "../rules/matchState";
import { isWelcoming } from "../tutorial/scripts";
import { ActionRow } from "./ActionRow";
import { BoardTables } from "./BoardTables";
import styles from "./GameBody.module.css";
import { KeyTargets } from "./KeyTargets";
import { MatchResult, type WayOn } from "./MatchResult";
import { PowerupButton, powerupIcons } from "./PowerupButton";
import { Scoreboard } from "./Scoreboard";
import { ShotReport } from "./ShotReport";
import { Targeting } from "./Targeting";
import { VsSplash } from "./VsSplash";

/** All that lies over the boards and the dice. */
export function GameBody(wayOn: WayOn) {
  const match = useContext(GamePageContext);
  // Only the first render's answer counts; later ones are ignored, so the splash can't come back
  // once it is done.
  const splashShowing = useSignal(beginsWithSplash(match));
  useEffect(() => {
    // With a splash, its own callbacks do both of these, so doing them here too would start things
    // twice.
    if (!splashShowing.peek()) {
      lookForScripts();
      match.meet();
    }
    // Giving an image its source starts the download, so the icons can be at hand before the
    // buttons first appear.
    for (const icon of powerupIcons) new Image().src = icon;
  }, []);
  const { told } = match;
  const room = useRoom(match);
  // A bomb is left out on purpose of this condition: its button has to stay while it is carried,
  // and ButtonArea takes away just the ActionRow then.
  const isTargeting = told.scanState.value.active || told.repairState.value.active;
  const isPlaying = told.matchPhaseChanged.value.phase === "play" && !isTargeting;
  return (
    <>
      <div ref={useNextFocus()} class={styles.hud}>
        {told.matchPhaseChanged.value.phase === "play" && (
          <h1 class="unseen">{`${match.playerName} ${Loc.get("Game", "vs")} ${match.opponent.name}`}</h1>
        )}
        <Scoreboard />
        <StatusLine isShown={isPlaying && !isWelcoming() && !isFirstRoll(match)} />
        <div ref={room.boards} class={styles.boards} />
        <div ref={room.tray} class={styles.tray} />
        {isPlaying && <ButtonArea />}
        <div class={styles.targets}>
          <KeyTargets />
        </div>
        <BoardTables />
        <ShotReport />
        <Targeting />
        <FleetSetup />
        {splashShowing.value && (
          <VsSplash
            playerName={match.playerName}
            playerAvatar={match.playerAvatar}
            opponent={match.opponent}
            onShown={lookForScripts}
            onDone={() => {
              splashShowing.value = false;
              match.meet();
            }}
          />
        )}
      </div>
      {match.end.value && <MatchResult match={match} end={match.end.value} {...wayOn} />}
    </>
  );
}

/** What the styles leave to the boards and the dice on the canvas, which lies exactly below. */
function useRoom({ room }: MatchSession) {
  const boards = useRef<HTMLDivElement>(null);
  const tray = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const tell = () => {
      // The observer still tells of the sizes that went with the page.
      if (boards.current && tray.current) {
        room.value = { boards: placeOf(boards.current), tray: placeOf(tray.current) };
      }
    };
    // An observer also reports once when it begins to observe, so the first places arrive without
    // any resizing.
    const observer = new ResizeObserver(tell);
    observer.observe(boards.current!);
    observer.observe(tray.current!);
    return () => observer.disconnect();
  }, []);
  return { boards, tray };
}

/**
 * Offsets count from the nearest positioned ancestor, not from the window, and CSS transforms
 * don't alter them.
 */
const placeOf = ({ offsetLeft, offsetTop, offsetWidth, offsetHeight }: HTMLElement) => ({
  x: offsetLeft,
  y: offsetTop,
  width: offsetWidth,
  height: offsetHeight,
});

/** Where the next press makes sense, best first. */
const NEXT = [`.${styles.targets} button`, `button:not(.${styles.powerups} button)`];

/** Who plays by keyboard goes on there, once the button that they pressed is gone, be it the tutorial's. */
function useNextFocus() {
  const ref = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const hud = ref.current!;
    const goOn = () => {
      // Focus falls back to the body when the focused element is removed. Anything else in focus
      // is left alone, so this never takes the focus from a button still in use.
      if (!isPlayedByKey() || isCovered() || document.activeElement !== document.body) return;
      // The lists are tried in order: a die or cell first, then a button that isn't a power-up. If
      // neither exists, the focus stays where it is until the next change.
      const next = NEXT.map((buttons) => hud.querySelector<HTMLElement>(buttons)).find(Boolean);
      next?.focus({ preventScroll: true });
    };
    // The observer reports later changes only, so the page as it stands needs a look of its own.
    goOn();
    const observer = new MutationObserver(goOn);
    // The whole body is watched, since the button that vanished may have been outside the HUD.
    // Moving the focus adds or removes no nodes, so it doesn't set this off again.
    observer.observe(document.body, { childList: true, subtree: true });
    return () => observer.disconnect();
  }, []);
  return ref;
}

const lookForScripts = () => services.ftue.lookForScripts(UxScriptContext.GameScriptContext);

/** Players who know each other already from this match meet again. A new match introduces them otherwise. */
function beginsWithSplash({ isFtueMatch, storedMatchId, myId }: MatchSession): boolean {
  // A tutorial match never has the splash, and a match that isn't stored always has it.
  if (isFtueMatch || !storedMatchId) return !isFtueMatch;
  const stored = services.match.allMatches.get(storedMatchId)?.serializedGameState;
  // Without a saved state there is nothing to resume, and no splash.
  if (!stored) return false;
  const state = deserializeMatchGameState(stored);
  // A saved state brings the splash if the player's ships are already placed, or if it can't be
  // turned into a state. With no ships placed yet, the player goes straight on.
  return !state || getShipPlacements(state, myId).length > 0;
}

/** The dice of a new turn are in the air, and nothing asks for them any more. */
function isFirstRoll({ told }: MatchSession): boolean {
  const buttons = told.btnState.value;
  // Both the status line and the ActionRow stay away during this time, so they change together.
  return told.actionChanged.value.action === "Rolling" && buttons.phase === "play" && buttons.roll;
}

/**
 * The paragraph stays in the page even when empty, because screen readers announce changes within
 * a status region more reliably than a region that arrives with its text.
 */
function StatusLine({ isShown }: { isShown: boolean }) {
  const { key, params } = useContext(GamePageContext).told.statusText.value;
  return (
    <p class={styles.status} role="status">
      {isShown && key && Loc.get("Game", key, params)}
    </p>
  );
}

/** The power-ups beside the dice, and below them what else the player can do. */
function ButtonArea() {
  const match = useContext(GamePageContext);
  const { unlockedPowerups, inputBlocked } = match;
  const buttons = match.told.btnState.value;
  const ref = useHighlight<HTMLDivElement>("DiceTray");
  // The second place goes to one power-up: repair if it is unlocked, even when the bomb is too,
  // and otherwise the bomb. The button's key is its kind, so a change between them begins with
  // fresh state. If neither is unlocked, the place stays empty.
  const right = unlockedPowerups.includes("repair") ? "repair" : "bomb";
  return (
    <div ref={ref} class={`${styles.buttons} ${inputBlocked.value ? styles.blocked : ""}`}>
      {buttons.phase === "play" && !buttons.opponent && (
        <>
          <div class={styles.powerups}>
            {unlockedPowerups.includes("scan") ? <PowerupButton kind="scan" /> : <span />}
            {unlockedPowerups.includes(right) && <PowerupButton key={right} kind={right} />}
          </div>
          {!match.told.bombState.value.active && !isFirstRoll(match) && <ActionRow buttons={buttons} />}
        </>
      )}
    </div>
  );
}
