import { signal } from "@preact/signals";
import { isProvided, services } from "../core/services";
import { runtime } from "../platform/runtime";

const read = () => (isProvided("time") ? services.time.nowMs : runtime.now());

let timer: ReturnType<typeof setInterval>;

/** Game time in milliseconds. A component that reads it is drawn anew each second; it stands while nobody looks. */
export const gameNow = signal(read(), {
  watched() {
    this.value = read();
    timer = setInterval(() => {
      this.value = read();
    }, 1000);
  },
  unwatched: () => clearInterval(timer),
});
