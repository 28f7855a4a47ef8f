/*
 * Keeps in a signal whether the device is connected, so whatever reads isOnline can follow it. The
 * device counts as online until init has read the first status; afterwards change events and
 * getStatus keep the signal current.
 */
import { signal } from "@preact/signals";
import { type NetworkStatus, network } from "../platform/network";
import { Log } from "./log";
import { once } from "./once";

declare module "./services" {
  interface Services {
    network: NetworkManager;
  }
}

const described = ({ connected, connectionType }: NetworkStatus) =>
  `connected=${connected} type=${connectionType}`;

export class NetworkManager {
  /** Redraws what shows it. */
  private readonly online = signal(true);
  initialized = false;

  get isOnline(): boolean {
    return this.online.value;
  }

  readonly init = once(() => this.load());

  private async load(): Promise<void> {
    const status = await network.getStatus();
    this.online.value = status.connected;
    await network.onChange((changed) => {
      // A change of the connection type alone leaves the signal and the log untouched.
      if (changed.connected === this.online.peek()) return;
      this.online.value = changed.connected;
      Log.Info(`[Network] status changed: ${described(changed)}`);
    });
    this.initialized = true;
    Log.Info(`[Network] initialized — ${described(status)}`);
  }

  async getStatus(): Promise<boolean> {
    this.online.value = (await network.getStatus()).connected;
    return this.online.value;
  }
}
