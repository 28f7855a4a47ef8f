/*
 * Draws one ship and turns pointer events on it into calls to the FleetBuilder. Its position comes
 * from the drag if it is being dragged, else from the layout, else from its place in the tray, so
 * the builder's signals alone decide where it stands. A placed ship longer than one cell also gets
 * a RotateButton, which is mounted anew whenever the ship's place or orientation changes.
 */
import type { RefObject } from "preact";
import { useLayoutEffect, useRef } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { useHighlight } from "../../ui/FtueHighlightable";
import { isPlayedByKey } from "../../ui/lastPress";
import { impact } from "../../ui/pressFeedback";
import styles from "./DeployOverlay.module.css";
import { CELL, cellOffset, gridSide, type Point, shipFootprint, trayPlace, units } from "./deployArea";
import type { FleetBuilder } from "./fleetBuilder";

interface ShipProps {
  fleet: FleetBuilder;
  /** Its place among the match's ships. */
  ship: number;
  size: number;
  grid: RefObject<HTMLElement | null>;
}

/** One ship, wherever it is: it sails to its place by itself whenever that changes. */
export function Ship({ fleet, ship, size, grid }: ShipProps) {
  // Null for every ship but the one being dragged, so the others keep to their placed or tray
  // position.
  const drag = fleet.drag.value?.ship === ship ? fleet.drag.value : null;
  const placed = fleet.layout.value[ship];
  const orientation = drag?.orientation ?? placed?.orientation ?? "horizontal";
  const { x, y } = drag?.corner ?? (placed ? cellOffset(placed) : trayPlace(size, fleet.config.boardSize));
  const { width, height } = shipFootprint(size, orientation);
  // The longer side in either orientation, since the image is laid out upright and then turned.
  const length = Math.max(width, height);
  const isInTray = !placed && !drag;
  const ref = useHighlight<HTMLImageElement>(isInTray && size === 4 ? "TraySize4Ship" : undefined);

  /** In units from the grid's corner. */
  const onGrid = (clientX: number, clientY: number): Point => {
    const { left, top, width } = grid.current!.getBoundingClientRect();
    // Measured afresh on each call, so scaling and scrolling are accounted for. If the grid is 300
    // pixels wide and its side is 10 units, a unit is 30 pixels, and a press 60 pixels from the
    // left edge has x = 2.
    const unit = width / gridSide(fleet.config.boardSize);
    return { x: (clientX - left) / unit, y: (clientY - top) / unit };
  };
  // A tap may be over before the ship is drawn as dragged.
  const isHeld = () => fleet.drag.peek()?.ship === ship;
  const grab = (event: PointerEvent) => {
    // Further fingers of a multi-touch are ignored and can't start a second drag.
    if (!event.isPrimary) return;
    event.preventDefault();
    // With the capture, moves and the release reach this image even when the pointer has left it.
    ref.current!.setPointerCapture(event.pointerId);
    // The box as it is on the screen, turned and perhaps still sailing. The drag thus starts where
    // the player sees the ship, not where it is headed.
    const { left, top } = ref.current!.getBoundingClientRect();
    fleet.startShipDrag(ship, onGrid(event.clientX, event.clientY), onGrid(left, top));
  };
  const move = ({ clientX, clientY }: PointerEvent) => {
    // Moves also arrive from a mouse that merely hovers, so they count only during a drag of this
    // ship.
    if (isHeld()) fleet.moveShip(onGrid(clientX, clientY));
  };
  const release = () => {
    // Serves both the release and a cancelled pointer. If this ship isn't held, or the drag ends
    // without a method, nothing is reported.
    const method = isHeld() && fleet.endShipDrag();
    if (method === "tap") impact("medium");
    if (method) window.__ftueEmit?.("ShipPlaced");
  };
  // Kept in the ship because the button that was pressed is replaced after turning; a ref of its
  // own would be lost with it.
  const hasTurned = useRef(false);
  const rotate = () => {
    hasTurned.current = fleet.rotateShip(ship);
    if (hasTurned.current) window.__ftueEmit?.("ShipRotated");
  };
  // The image turns about the middle of a square whose side is its length, so the upper left
  // corner stays put. At length 3 and breadth 1 the pivot is (1.5, 1.5), and the upright strip of
  // x 0 to 1 and y 0 to 3 lands on x 0 to 3 and y 0 to 1.
  const turn = orientation === "horizontal" ? 90 : 0;
  return (
    <>
      <img
        ref={ref}
        class={`${styles.ship} ${drag ? styles.dragged : placed ? styles.placed : styles.waiting}`}
        src={`/assets/korvane/Ship${size - 1}.png`}
        alt={Loc.get("Game", "ship_size", { size })}
        draggable={false}
        style={{
          width: units(CELL),
          height: units(length),
          transformOrigin: `${units(length / 2)} ${units(length / 2)}`,
          transform: `translate(${units(x)}, ${units(y)}) rotate(${turn}deg)`,
        }}
        onPointerDown={grab}
        onPointerMove={move}
        onPointerUp={release}
        onPointerCancel={release}
      />
      {placed && size > 1 && (
        <RotateButton
          key={`${x} ${y} ${orientation}`}
          corner={{ x: x + width, y }}
          label={Loc.get("Game", "rotate_ship_size", { size })}
          isFirst={fleet.layout.value.findIndex((other) => other && other.size > 1) === ship}
          hasTurned={hasTurned}
          onClick={rotate}
        />
      )}
    </>
  );
}

interface RotateButtonProps {
  /** The ship's upper right one. */
  corner: Point;
  label: string;
  /** The tutorial points at the first of these buttons. */
  isFirst: boolean;
  /** By a press on the button that stood here before. */
  hasTurned: RefObject<boolean>;
  onClick(): void;
}

function RotateButton({ corner, label, isFirst, hasTurned, onClick }: RotateButtonProps) {
  const ref = useHighlight<HTMLDivElement>(isFirst ? "RotateButton" : undefined);
  useLayoutEffect(() => {
    // The focused button vanished when the ship turned, so after a press by key the new one takes
    // the focus and the player can turn again. After a press by pointer it is left alone.
    if (hasTurned.current && isPlayedByKey()) ref.current!.querySelector("button")!.focus();
    // Cleared after use, so that a later mount, such as after a drag, doesn't grab the focus.
    hasTurned.current = false;
  }, []);
  return (
    <div ref={ref} class={styles.rotate} style={{ left: units(corner.x), top: units(corner.y) }}>
      <Button look="plain" aria-label={label} onClick={onClick}>
        <img src="/assets/korvane/RotateButton.png" alt="" width={24} height={24} />
      </Button>
    </div>
  );
}
