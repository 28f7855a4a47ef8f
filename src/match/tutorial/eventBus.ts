import { Log } from "../../core/log";

declare module "../../core/services" {
  interface Services {
    ftueEvents: FtueEventBus;
  }
}

/** What the player did, for the tutorial to go on from. */
export interface FtueEvent {
  type: string;
  id?: string;
}

type Listener = (event: FtueEvent) => void;

/** Keeps nothing: a listener hears what is sent after it came. */
export class FtueEventBus {
  private readonly listeners = new Set<Listener>();

  /** Returns the way to stop listening. */
  on(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  /** The next event that fits. */
  once(predicate: (event: FtueEvent) => boolean): Promise<FtueEvent> {
    return new Promise((resolve) => {
      const stop = this.on((event) => {
        if (!predicate(event)) return;
        stop();
        resolve(event);
      });
    });
  }

  /** Who begins to listen because of an event does not hear that same event. */
  emit(event: FtueEvent): void {
    Log.Info(`[FtueEventBus] ${event.type}${event.id === undefined ? "" : `:${event.id}`}`);
    for (const listener of [...this.listeners]) {
      if (!this.listeners.has(listener)) continue;
      try {
        listener(event);
      } catch (error) {
        Log.Warn(`[FtueEventBus] listener error: ${error}`);
      }
    }
  }
}
