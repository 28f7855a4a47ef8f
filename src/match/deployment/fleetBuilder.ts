import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import type { Random } from "../rules/chance";
import {
  autoPlaceRemainingShips,
  type BoardCell,
  type FleetLayout,
  isPlacementFree,
  layoutFromStored,
  type MatchShipPlacement,
  type Orientation,
  randomValidPlacement,
  type StoredPlacement,
  turnShip,
  validateShipLayout,
} from "../rules/fleet";
import type { MatchConfig } from "../rules/matchConfig";
import { CELL, gridCellAtPointer, type Point } from "./deployArea";

/** A press that moves less is a tap. */
const TAP_REACH_PX = 8;

export type DeployMethod = "manual" | "auto" | "last_setup" | "tap";

export interface Drag {
  ship: number;
  source: "tray" | "grid";
  orientation: Orientation;
  start: Point;
  /** From the ship's corner to the pointer that holds it. */
  grab: Point;
  corner: Point;
  /** Where the ship would go, and whether it may. */
  snap: (BoardCell & { isValid: boolean }) | null;
}

/** A fleet while it is being placed. Ships are named by their place among the match's ship sizes. */
export class FleetBuilder {
  readonly layout = signal<FleetLayout>([]);
  readonly drag = signal<Drag | null>(null);
  method: DeployMethod = "manual";

  constructor(
    readonly config: MatchConfig,
    private readonly random: Random,
  ) {
    this.layout.value = config.shipSizes.map(() => null);
  }

  /** The whole fleet, once it may sail. */
  get committableFleet(): MatchShipPlacement[] | null {
    const ships = this.othersThan(-1);
    return validateShipLayout(ships, this.config) ? ships : null;
  }

  // Dragging

  /** `corner` is that of the ship as it lies. */
  startShipDrag(ship: number, pointer: Point, corner: Point): void {
    if (this.drag.peek()) return;
    const placed = this.layout.peek()[ship];
    const drag: Drag = {
      ship,
      source: placed ? "grid" : "tray",
      orientation: placed?.orientation ?? "horizontal",
      start: pointer,
      grab: { x: pointer.x - corner.x, y: pointer.y - corner.y },
      corner,
      snap: null,
    };
    this.place(ship, null);
    this.drag.value = { ...drag, snap: this.computeSnap(drag) };
  }

  moveShip({ x, y }: Point): void {
    const drag = this.drag.peek();
    if (!drag) return;
    const moved = { ...drag, corner: { x: x - drag.grab.x, y: y - drag.grab.y } };
    this.drag.value = { ...moved, snap: this.computeSnap(moved) };
  }

  /** A tap finds the ship a place. One that is let go where it doesn't fit returns to the tray. */
  endShipDrag(): DeployMethod | null {
    const drag = this.drag.peek();
    if (!drag) return null;
    this.drag.value = null;
    const { ship, source, orientation, start, grab, corner, snap } = drag;
    const size = this.config.shipSizes[ship]!;
    const distance = Math.hypot(corner.x + grab.x - start.x, corner.y + grab.y - start.y);
    const isTap = source === "tray" && distance < TAP_REACH_PX;
    const found =
      isTap && randomValidPlacement(size, this.othersThan(ship), this.config.boardSize, this.random);
    if (found) return this.placeBy("tap", ship, found);
    if (!snap?.isValid) return null;
    return this.placeBy("manual", ship, { size, row: snap.row, col: snap.col, orientation });
  }

  /** The ship goes to the cell that its first one covers most. */
  private computeSnap({ ship, orientation, corner }: Drag): Drag["snap"] {
    const { boardSize, shipSizes } = this.config;
    const cell = gridCellAtPointer({ x: corner.x + CELL / 2, y: corner.y + CELL / 2 }, boardSize);
    if (!cell) return null;
    const wanted = { size: shipSizes[ship]!, ...cell, orientation };
    return { ...cell, isValid: isPlacementFree(wanted, this.othersThan(ship), boardSize) };
  }

  private placeBy(method: DeployMethod, ship: number, placement: MatchShipPlacement): DeployMethod {
    this.method = method;
    this.place(ship, placement);
    return method;
  }

  private place(ship: number, placement: MatchShipPlacement | null): void {
    this.layout.value = this.layout.peek().map((other, i) => (i === ship ? placement : other));
  }

  private othersThan(ship: number): MatchShipPlacement[] {
    return this.layout.value.filter((other, i) => other !== null && i !== ship) as MatchShipPlacement[];
  }

  // Other ways to place ships

  /** False when the ship has no room to turn. */
  rotateShip(ship: number): boolean {
    const placed = this.layout.peek()[ship];
    const turned = placed && turnShip(placed, this.othersThan(ship), this.config.boardSize);
    if (turned) this.place(ship, turned);
    return Boolean(turned);
  }

  autoPlaceRemainingShips(): void {
    this.method = "auto";
    const filled = autoPlaceRemainingShips(this.layout.peek(), this.config, this.random);
    if (filled) this.layout.value = filled;
    else {
      Log.Warn("[GameBody] Auto-place: 100 attempts could not fit remaining ships around manual placements");
    }
  }

  /** The fleet of the match before, if it suits this one. */
  applyLastSetup(stored: readonly StoredPlacement[]): void {
    this.method = "last_setup";
    this.layout.value = layoutFromStored(stored, this.config) ?? this.layout.peek();
  }
}
