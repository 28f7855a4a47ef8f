import { useRef, useState } from "preact/hooks";

/** Runs one action at a time: while it runs, further presses do nothing. */
export function useBusy() {
  const running = useRef(false);
  const [busy, setBusy] = useState(false);

  async function run(action: () => unknown): Promise<void> {
    if (running.current) return;
    running.current = true;
    try {
      const result = action();
      if (!(result instanceof Promise)) return;
      setBusy(true);
      await result;
    } finally {
      running.current = false;
      setBusy(false);
    }
  }
  return { busy, run };
}
