// Runs beside the game's first script. Where that, the first style sheet or the game got lost on the way, the page is asked
// for once more: not every browser asks again for a part of it.
/** How often the page was asked for again. The number stays with it when it loads anew. */
const tries = Number(history.state) || 0;
// Firefox breaks off the requests of a page that is being left, and a new start would call the player back.
let isLeft = false;
addEventListener("beforeunload", () => {
  isLeft = true;
});
addEventListener("pageshow", ({ persisted }) => {
  if (persisted) isLeft = false;
});
// Safari takes a preload that failed for the file, also in the next page, until the file is fetched in another way. Those of
// a match or a dialog come while the game runs.
const preloads = "link[rel$=preload]";
const fetchAnew = ({ href }) => fetch(href, { signal: AbortSignal.timeout(5000) }).catch(() => {});
addEventListener("error", ({ target }) => target.matches?.(preloads) && fetchAnew(target), { capture: true });
// Until then all that the page begins with has come or failed: Safari runs the first script before the first style sheet is
// there. No browser gives up a line that swallows them. One that is only slow gets more time with each try.
await new Promise((resolve) => {
  if (document.readyState === "complete") resolve();
  addEventListener("load", resolve);
  setTimeout(resolve, 30_000 * (tries + 1));
  // What is lost needn't wait for the rest, such as pictures that hang.
  addEventListener("error", ({ target }) => target.rel === "stylesheet" && resolve(), { capture: true });
  const lookForGame = () => {
    if (!window.arrivingGame) resolve();
    // The second time the first script tells of it, and needs the style for that.
    else if (tries === 0) window.arrivingGame.catch(resolve);
  };
  if (window.arrivingGame) lookForGame();
  else addEventListener("DOMContentLoaded", lookForGame);
});
// The first style sheet has it, and nothing that the player's browser adds to a page.
const isStyled = getComputedStyle(document.body).getPropertyValue("--gutter") !== "";
const game = isStyled && (await window.arrivingGame?.catch(() => null));
if (game) {
  history.replaceState(null, "");
} else if (!isLeft && (tries === 0 || !isStyled || !window.arrivingGame)) {
  // The first script says it when the game failed twice. Without it nobody can: so it is tried on, ever more rarely.
  history.replaceState(tries + 1, "");
  document.getElementById("app")?.setAttribute("hidden", "");
  await new Promise((resolve) => setTimeout(resolve, 1000 * 4 ** Math.min(tries, 3)));
  await Promise.all([...document.querySelectorAll(preloads)].map(fetchAnew));
  if (!isLeft) {
    // Requests that hang can hold all lines to the server, and with them the new page.
    stop();
    location.reload();
  }
}
