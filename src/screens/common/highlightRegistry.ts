import { signal } from "@preact/signals";
import { Log } from "../../core/log";

interface Rect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export type FtueHighlightEntry =
  | { kind: "element"; element: HTMLElement }
  /** In window coordinates, for what is drawn on a canvas. */
  | { kind: "rect"; rect: Rect };

/** The parts of the screen that the tutorial can point at, by the keys under which its scripts name them. */
export class FtueHighlightRegistry {
  private readonly entries = new Map<string, FtueHighlightEntry>();
  private readonly changes = signal(0);

  /** Rises with every change; whoever reads it is told of the next one. */
  get version(): number {
    return this.changes.value;
  }

  register(key: string, element: HTMLElement): void {
    this.set(key, { kind: "element", element });
    Log.Info(`[FtueHighlightRegistry] registered element "${key}"`);
  }

  registerRect(key: string, rect: Rect): void {
    const { x, y, width, height } = rect;
    this.set(key, { kind: "rect", rect: { ...rect } });
    Log.Info(`[FtueHighlightRegistry] registered rect "${key}" (${x},${y} ${width}x${height})`);
  }

  /** Follows a rectangle that moves, without a word in the log. */
  updateRect(key: string, rect: Rect): void {
    if (this.entries.get(key)?.kind === "rect") this.set(key, { kind: "rect", rect: { ...rect } });
    else this.registerRect(key, rect);
  }

  unregister(key: string): void {
    this.set(key, undefined);
    Log.Info(`[FtueHighlightRegistry] unregistered "${key}"`);
  }

  has(key: string): boolean {
    return this.entries.has(key);
  }

  getEntry(key: string): FtueHighlightEntry | undefined {
    return this.entries.get(key);
  }

  getElement(key: string): HTMLElement | undefined {
    const entry = this.entries.get(key);
    return entry?.kind === "element" ? entry.element : undefined;
  }

  /** Elements are measured at the moment of asking, for they move. */
  getRect(key: string): Rect | undefined {
    const entry = this.entries.get(key);
    if (entry?.kind !== "element") return entry?.rect;
    const { left, top, width, height } = entry.element.getBoundingClientRect();
    return { x: left, y: top, width, height };
  }

  private set(key: string, entry: FtueHighlightEntry | undefined): void {
    if (entry) this.entries.set(key, entry);
    else this.entries.delete(key);
    this.changes.value = this.changes.peek() + 1;
  }
}

export const ftueHighlightRegistry = new FtueHighlightRegistry();
