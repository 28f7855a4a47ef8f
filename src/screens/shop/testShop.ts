/*
 * Starts a game with the game's own content and a player who owns the given gems, for tests to buy
 * in. Reports and feedback go nowhere, no offers are active, and money purchases succeed unless a
 * test changes the mock. The mocks come back with the game so that tests can check their calls.
 */
import { vi } from "vitest";
import { encodeContent } from "../../../content/archive";
import { readEntries } from "../../../content/entries";
import { sources } from "../../../content/sources";
import { ContentManager } from "../../core/content/contentManager";
import { services } from "../../core/services";
import { KnownETs } from "../../schema/knownTemplates";
import { startTestGame } from "../../simulation/handlers/testGame";

/** For tests: the game's own shop before a player with these gems. Nobody hears what it reports. */
export function openTestShop(gems: number) {
  const content = new ContentManager();
  // Every property reads as a function that does nothing, so any method can be called on it.
  const feedback = new Proxy({}, { get: () => () => {} });
  const lto = { getActiveLtos: () => [], getActiveLtosForShop: () => [], markLtoPurchaseComplete: vi.fn() };
  const purchaseConsumable = vi.fn(async () => ({ successful: true, errorReason: "" }));
  const game = startTestGame(
    { player: { wallet: { [KnownETs.PremiumCurrency]: gems } } },
    {
      content,
      lto,
      sounds: feedback,
      haptics: feedback,
      adjust: feedback,
      adMediation: { axon: feedback },
      iap: { getProduct: () => undefined, purchaseConsumable },
      turnProgressChest: {
        // The content is loaded only after the game has started, so a getter looks the component
        // up at each read. A plain value would be fixed too early.
        get component() {
          return content.getTemplateById(KnownETs.FeatureTurnProgressChest)?.components.turnProgressChest;
        },
      },
    },
  );
  services.initialized = true;
  content.deserializeContentSet(encodeContent(readEntries(sources), services.time.nowMs));
  return { ...game, lto, purchaseConsumable };
}
