// Runs beside the game's first script. Where that, the first style sheet or the game got lost on the way, the page is asked
// for once more: not every browser asks again for a part of it.
/** Stays with the page when it loads anew. */
const NOTE = "asked for again";
// Firefox breaks off the requests of a page that is being left, and a new start would call the player back.
let isLeft = false;
addEventListener("beforeunload", () => {
  isLeft = true;
});
// Until then the first script and style sheet have come or failed. No browser gives up a line that swallows them.
await new Promise((resolve) => {
  if (window.arrivingGame || document.readyState === "complete") resolve();
  for (const event of ["DOMContentLoaded", "load"]) addEventListener(event, resolve);
  setTimeout(resolve, 30_000);
});
// Browsers give a page without style a margin.
const isStyled = getComputedStyle(document.body).marginTop === "0px";
const game = isStyled && (await window.arrivingGame?.catch(() => null));
if (game) {
  history.replaceState(null, "");
} else if (!isLeft && history.state !== NOTE) {
  history.replaceState(NOTE, "");
  document.getElementById("app")?.setAttribute("hidden", "");
  await new Promise((resolve) => setTimeout(resolve, 1000));
  // Safari takes a preload that failed for the file, also in the next page, until the file is fetched in another way.
  const preloads = [...document.querySelectorAll("link[rel$=preload]")];
  await Promise.allSettled(preloads.map(({ href }) => fetch(href, { signal: AbortSignal.timeout(5000) })));
  if (!isLeft) location.reload();
}
