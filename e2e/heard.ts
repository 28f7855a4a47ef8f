import type { Page } from "playwright-core";

declare global {
  interface Window {
    heard: string[];
  }
}

/** Notes what screen readers say by themselves, in order. Before the page opens; `page.evaluate(() => heard)` tells it. */
export const listen = (page: Page) => page.addInitScript(noteSpeech);

/** Runs in the page. A region that comes with its text says nothing: readers speak only what changes where they listen. */
function noteSpeech(): void {
  window.heard = [];
  const regions = new WeakMap<Element, string>();
  const look = () => {
    for (const region of document.querySelectorAll("[role=status]")) {
      const text = region.textContent.replace(/\s+/g, " ").trim();
      const before = regions.get(region);
      regions.set(region, text);
      if (before !== undefined && before !== text && text) window.heard.push(text);
    }
  };
  new MutationObserver(look).observe(document, { childList: true, subtree: true, characterData: true });
}
