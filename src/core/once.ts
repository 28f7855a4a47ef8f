import { effect } from "@preact/signals";

/**
 * Makes work that is done once: whoever asks while it runs or afterwards gets the same answer. After a failure the next
 * one who asks starts it again.
 */
export function once<Arguments extends unknown[], Answer>(
  work: (...given: Arguments) => Promise<Answer>,
): (...given: Arguments) => Promise<Answer> {
  let running: Promise<Answer> | undefined;
  return (...given) => {
    running ??= work(...given).catch((error) => {
      running = undefined;
      throw error;
    });
    return running;
  };
}

/** Makes work that is done for all who ask while it runs. Whoever asks afterwards starts it anew. */
export function shared<Arguments extends unknown[], Answer>(
  work: (...given: Arguments) => Promise<Answer>,
): (...given: Arguments) => Promise<Answer> {
  let running: Promise<Answer> | undefined;
  return (...given) => {
    running ??= work(...given).finally(() => {
      running = undefined;
    });
    return running;
  };
}

/** Resolves as soon as a condition holds. It is asked again when a signal changes that it reads. */
export const whenTrue = (condition: () => boolean): Promise<void> =>
  new Promise((resolve) => {
    effect(function () {
      if (!condition()) return;
      resolve();
      this.dispose();
    });
  });
