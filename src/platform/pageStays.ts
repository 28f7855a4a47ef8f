/** Whoever calls a page back does so sooner. */
const LEAVING_MS = 10_000;

let staying = Promise.resolve();

globalThis.addEventListener?.("beforeunload", () => {
  staying = new Promise((resolve) => {
    setTimeout(resolve, LEAVING_MS);
  });
});

/**
 * To be awaited before anybody hears of a failure. Firefox breaks off the requests of a page that is being left, and the
 * page lives on until the next one answers. Should it stay after all, it tells a little later.
 */
export const pageStays = () => staying;
