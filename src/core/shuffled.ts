import { runtime } from "../platform/runtime";

/** A copy in which every order is as likely as any other. */
export function shuffled<T>(list: readonly T[]): T[] {
  const result = [...list];
  for (let last = result.length - 1; last > 0; last--) {
    const drawn = Math.floor(runtime.random() * (last + 1));
    [result[last], result[drawn]] = [result[drawn]!, result[last]!];
  }
  return result;
}
