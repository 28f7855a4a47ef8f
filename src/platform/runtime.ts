/** Time, chance and the page's own requests: the four things that tests take into their own hands. */
export const runtime = {
  /** Device time in milliseconds. Game logic reads `services.time` instead. */
  now: () => Date.now(),
  /** Milliseconds that never run backwards. */
  monotonic: () => performance.now(),
  random: () => Math.random(),
  fetch: (input: string, init?: RequestInit): Promise<Response> => fetch(input, init),
};

export const randomUuid = () => crypto.randomUUID();
