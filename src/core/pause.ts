/** By the device's clock. */
export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

const FIRST_TRY_MS = 7000;
const SECOND_TRY_AFTER_MS = 1000;

/**
 * For what changes nothing: a phone loses an answer now and then, as it goes from one network to another. The signal
 * gives up a first try that takes long. `isAnswer` is false for what is as good as none.
 */
export async function twice<T>(
  ask: (signal?: AbortSignal) => Promise<T>,
  isAnswer: (answer: T) => boolean = () => true,
): Promise<T> {
  try {
    const answer = await ask(AbortSignal.timeout(FIRST_TRY_MS));
    if (isAnswer(answer)) return answer;
  } catch {
    // None came.
  }
  await pause(SECOND_TRY_AFTER_MS);
  return ask();
}

/** Answers undefined when the work takes longer. It goes on all the same. */
export const within = <T>(ms: number, work: Promise<T>): Promise<T | undefined> =>
  Promise.race([work, pause(ms).then(() => undefined)]);
