/*
 * Lets the player arrange the fleet by hand and sends it off. A FleetBuilder holds the layout and
 * the current drag as signals; the ships and the helper buttons change them, and this component
 * redraws from them. Once the builder offers a committable fleet, the footer swaps its hint for
 * the save button, which hands that fleet to `commitFleetLayout`. While this runs, the whole
 * overlay is inert.
 */
import { useContext, useMemo, useRef } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { runtime } from "../../platform/runtime";
import { gameState } from "../../simulation/gameState";
import { Button } from "../../ui/Button";
import { FtueHighlightable, useHighlight } from "../../ui/FtueHighlightable";
import { useBusy } from "../../ui/useBusy";
import { useWithoutToasts } from "../../ui/useWithoutToasts";
import { GamePageContext } from "../page/matchSession";
import { boardCells, getShipCells, includesCell } from "../rules/fleet";
import { isWelcoming } from "../tutorial/scripts";
import { commitFleetLayout } from "./commitFleet";
import styles from "./DeployOverlay.module.css";
import { CELL, cellOffset, placeInUnits, shipFootprint, traySlots } from "./deployArea";
import { FleetBuilder } from "./fleetBuilder";
import { Ship } from "./Ship";

const text = (key: string) => Loc.get("Game", key);

/** The player places the fleet: from the tray onto the grid, by dragging or by a tap. */
export function DeployOverlay() {
  const match = useContext(GamePageContext);
  const { boardSize, shipSizes } = match.config;
  // One builder for as long as the overlay is mounted. Creating it on each drawing would lose the
  // ships already placed.
  const fleet = useMemo(() => new FleetBuilder(match.config, runtime.random), []);
  const departure = useBusy();
  // Each ship measures this element to turn pointer positions into grid units, so it has to be the
  // box that the slots, cells and ships are placed in.
  const grid = useRef<HTMLDivElement>(null);
  const drag = fleet.drag.value;
  // The layout has one entry per ship, empty while the ship isn't placed. Such ships contribute no
  // cells, so only placed ones mark the grid as occupied.
  const occupied = fleet.layout.value.flatMap((ship) => (ship ? getShipCells(ship) : []));
  const { committableFleet } = fleet;
  useWithoutToasts();

  const autoPlace = () => {
    // The optional call drops the event when nobody has installed `__ftueEmit`, so the buttons
    // work without a tutorial.
    window.__ftueEmit?.("AutoPlaceTapped");
    fleet.autoPlaceRemainingShips();
  };
  const repeatLast = () => {
    window.__ftueEmit?.("LastSetupTapped");
    // Takes the layout stored with the player; what fits this match is for the builder to decide.
    fleet.applyLastSetup(gameState.player.proto.lastShipLayout);
  };
  const save = () => {
    window.__ftueEmit?.("SaveAndPlayTapped");
    // Sends the fleet as it was at the last drawing, along with the method by which it was placed.
    // The check covers the type's empty case, although the button is shown only with a fleet. The
    // promise is returned so that the button's caller can follow it.
    return committableFleet && departure.run(() => commitFleetLayout(match, committableFleet, fleet.method));
  };
  // Slots, cells, the landing preview and the ships share one container and one system of units,
  // and come in this order so that later ones lie above earlier ones unless the styles say
  // otherwise. The preview appears only while a drag has a cell to snap to, and is marked as
  // refused when the ship can't land there. Its size follows the orientation of the drag, not that
  // of the placed ship.
  return (
    <section class={styles.overlay} inert={departure.busy}>
      <h1>{text("deploy_fleet")}</h1>
      <div class={styles.helpers}>
        <FtueHighlightable highlightKey="AutoPlaceButton">
          <Button size="small" onClick={autoPlace}>
            {text("auto_place")}
          </Button>
        </FtueHighlightable>
        <Button size="small" onClick={repeatLast}>
          {text("last_setup")}
        </Button>
      </div>
      <div ref={useHighlight<HTMLDivElement>("DeployArea")} class={styles.area}>
        <div ref={grid} class={styles.grid}>
          {traySlots(boardSize).map((slot) => (
            <div key={slot.size} class={styles.slot} style={placeInUnits(slot)} />
          ))}
          {boardCells(boardSize).map((cell) => (
            <i
              key={`${cell.row}${cell.col}`}
              class={`${styles.cell} ${includesCell(occupied, cell) ? styles.occupied : ""}`}
              style={placeInUnits({ ...cellOffset(cell), width: CELL, height: CELL })}
            />
          ))}
          {drag?.snap && (
            <div
              class={`${styles.preview} ${drag.snap.isValid ? "" : styles.refused}`}
              style={placeInUnits({
                ...cellOffset(drag.snap),
                ...shipFootprint(shipSizes[drag.ship]!, drag.orientation),
              })}
            />
          )}
          {shipSizes.map((size, ship) => (
            <Ship key={size} fleet={fleet} ship={ship} size={size} grid={grid} />
          ))}
        </div>
      </div>
      <footer class={styles.footer}>
        {committableFleet ? (
          <FtueHighlightable highlightKey="SaveAndPlayButton">
            <Button look="primary" size="large" haptic="medium" onClick={save}>
              {departure.busy ? Loc.get("System", "loading_text_ellipsis") : text("save_and_play")}
            </Button>
          </FtueHighlightable>
        ) : (
          !isWelcoming() && <p>{text("place_all_ships_hint")}</p>
        )}
      </footer>
    </section>
  );
}
