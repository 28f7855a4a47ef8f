import { signal } from "@preact/signals";

const LONGEST_WAIT_MS = 3000;

let waking: Promise<void> | undefined;

export const graphics = {
  /** The browser has no WebGL, or it is switched off: no match can be drawn. Known once the driver is awake. */
  areMissing: signal(false),

  /**
   * The first graphics context takes the driver long, and whoever asks for it stands still meanwhile. So a worker does,
   * where the browser lets workers draw. Those that follow are there at once.
   */
  wakeDriver(): Promise<void> {
    waking ??= drawInWorker().then(() => {
      // Where it is switched off, workers may have it all the same.
      const context = document.createElement("canvas").getContext("webgl2");
      context?.getExtension("WEBGL_lose_context")?.loseContext();
      graphics.areMissing.value = !context;
    });
    return waking;
  },
};

const drawInWorker = () =>
  new Promise<void>((resolve) => {
    const worker = new Worker(new URL("./graphicsWorker.ts", import.meta.url), { type: "module" });
    const end = () => {
      worker.terminate();
      resolve();
    };
    worker.onmessage = worker.onerror = end;
    setTimeout(end, LONGEST_WAIT_MS);
  });
