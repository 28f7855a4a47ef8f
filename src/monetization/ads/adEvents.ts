import { Log } from "../../core/log";
import { type AdEvent, adKit } from "../../platform/adKit";
import { TAG } from "./adLog";

/** For the life of the page. */
export function followAdEvent(name: string, listener: (event: AdEvent) => void): void {
  adKit.on(name, (event) => {
    const { adUnitId, networkName, errorCode, revenue, placement, creativeIdentifier } = event;
    const record = { adUnitId, networkName, errorCode, revenue, placement, creativeIdentifier };
    Log.Info(`${TAG} EVENT ${name} — ${JSON.stringify(record, null, 2)}`);
    listener(event);
  });
}

/** Resolves with the name of whichever of these events comes first, for any ad unit or for the given one. */
export function nextAdEvent(names: readonly string[], adUnitId?: string): Promise<string> {
  return new Promise((resolve) => {
    const stops = names.map((name) =>
      adKit.on(name, (event) => {
        if (adUnitId !== undefined && event.adUnitId !== adUnitId) return;
        for (const stop of stops) stop();
        resolve(name);
      }),
    );
  });
}

/** US dollars for one impression. */
export const revenueOf = ({ revenue }: AdEvent): number => Number(revenue) || 0;
