import { pause, twice } from "../../core/pause";

/**
 * Brings the code of the table. It is so much that a cheap phone takes a while to take it in, so it comes in pieces,
 * between which the page can answer a tap.
 */
export async function fetchTable(between: () => Promise<unknown> = () => pause(0)) {
  await twice(() => import("phaser"));
  await between();
  await twice(() => import("../../ui/dice/model"));
  await between();
  const table = await twice(() => import("./table"));
  await between();
  return table;
}
