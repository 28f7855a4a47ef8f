/** Time, chance and the page's own requests: the four things that tests take into their own hands. */
export const runtime = {
  /** Device time in milliseconds. Game logic reads `services.time` instead. */
  now: () => Date.now(),
  /** Milliseconds that never run backwards. */
  monotonic: () => performance.now(),
  random: () => Math.random(),
  fetch: (input: string, init?: RequestInit): Promise<Response> => fetch(input, init),
};

/** Browsers make UUIDs themselves only for pages that came by a secure way. */
export function randomUuid(): string {
  if (crypto.randomUUID) return crypto.randomUUID();
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
  return hex.replace(/(.{8})(.{4})(.{4})(.{4})(.{12})/, "$1-$2-$3-$4-$5");
}
