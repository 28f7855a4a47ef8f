/** By the device's clock. */
export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** Answers undefined when the work takes longer. It goes on all the same. */
export const within = <T>(ms: number, work: Promise<T>): Promise<T | undefined> =>
  Promise.race([work, pause(ms).then(() => undefined)]);

const LATE_AFTER_MS = 7000;
const SECOND_TRY_AFTER_MS = 1000;

/** Browsers hold back a second request for an address until the first is over, unless it goes past their cache. */
const PAST_THE_CACHE: RequestInit = { cache: "reload" };

/**
 * For what changes nothing: a phone loses an answer now and then, as it goes from one network to another. One that takes
 * long may be lost too, or only late: both requests then go on until one is answered, and the other is given up. So `ask`
 * reads its answer to the end. `isAnswer` is false for what is as good as none.
 */
export async function twice<T>(
  ask: (options?: RequestInit) => Promise<T>,
  isAnswer: (answer: T) => boolean = () => true,
): Promise<T> {
  const rest = new AbortController();
  const { signal } = rest;
  const first = ask({ signal });
  const hasCome = await within(
    LATE_AFTER_MS,
    first.then(isAnswer, () => false),
  );
  if (hasCome) return first;
  if (hasCome === false) await pause(SECOND_TRY_AFTER_MS);
  const second = ask({ ...PAST_THE_CACHE, signal });
  const answers = [first, second].map(async (asked) => {
    if (isAnswer(await asked)) return asked;
    throw new Error("as good as none");
  });
  return Promise.any(answers)
    .catch(() => second)
    .catch(() => first)
    .finally(() => rest.abort());
}
