import { signal } from "@preact/signals";
import { Log } from "../core/log";

interface Rect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export type FtueHighlightEntry =
  | { kind: "element"; element: HTMLElement }
  /** For what is drawn on a canvas: from the corner of this element, or else of the window. */
  | { kind: "rect"; rect: Rect; within?: HTMLElement };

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

  registerRect(key: string, rect: Rect, within?: HTMLElement): void {
    const { x, y, width, height } = rect;
    this.set(key, { kind: "rect", rect: { ...rect }, within });
    Log.Info(`[FtueHighlightRegistry] registered rect "${key}" (${x},${y} ${width}x${height})`);
  }

  /** Follows a rectangle that moves, without a word in the log. */
  updateRect(key: string, rect: Rect, within?: HTMLElement): void {
    if (this.entries.get(key)?.kind === "rect") this.set(key, { kind: "rect", rect: { ...rect }, within });
    else this.registerRect(key, rect, within);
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

  /** In window coordinates. Elements are measured at the moment of asking, for they move. */
  getRect(key: string): Rect | undefined {
    const entry = this.entries.get(key);
    if (entry?.kind === "element") return boxOf(entry.element);
    if (!entry?.within) return entry?.rect;
    const { x, y } = boxOf(entry.within);
    return { ...entry.rect, x: x + entry.rect.x, y: y + entry.rect.y };
  }

  private set(key: string, entry: FtueHighlightEntry | undefined): void {
    if (entry) this.entries.set(key, entry);
    else this.entries.delete(key);
    this.changes.value = this.changes.peek() + 1;
  }
}

function boxOf(element: HTMLElement): Rect {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left, y: top, width, height };
}

export const ftueHighlightRegistry = new FtueHighlightRegistry();
