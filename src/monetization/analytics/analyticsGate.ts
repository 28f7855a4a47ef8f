import { effect } from "@preact/signals";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { areAnalyticsAllowed } from "../consent/privacyChoices";

/**
 * What a service outside is told passes here, one call after the other, once the player's choice is known and the
 * service has started. While they want no analytics nothing passes, and `turn` also ends what the service does by itself.
 */
export class AnalyticsGate {
  private readonly facts = new Map<string, [what: string, call: () => unknown]>();
  private last: Promise<void> = services.compliance.init();
  private allowed?: boolean;
  private open = false;

  constructor(
    private readonly tag: string,
    private readonly turn: (on: boolean) => unknown,
  ) {
    effect(() => {
      areAnalyticsAllowed();
      this.send("start", () => {});
    });
  }

  send(what: string, call: () => unknown): void {
    this.last = this.last.then(async () => {
      await this.attempt("start", () => this.followChoice());
      if (this.open) this.attempt(what, call);
    });
  }

  /** For what stays true: who the player is. After a time without analytics it is told again. */
  tell(fact: string, what: string, call: () => unknown): void {
    this.facts.set(fact, [what, call]);
    this.send(what, call);
  }

  private async followChoice(): Promise<void> {
    const allowed = areAnalyticsAllowed();
    if (allowed === this.allowed) return;
    const wasOff = this.allowed === false;
    this.allowed = allowed;
    this.open = false;
    await this.turn(allowed);
    this.open = allowed;
    if (allowed && wasOff) for (const fact of this.facts.values()) this.attempt(...fact);
  }

  private async attempt(what: string, call: () => unknown): Promise<void> {
    try {
      await call();
    } catch (error) {
      Log.Warn(`[${this.tag}] ${what} failed: ${error}`);
    }
  }
}
