import type { Types } from "@amplitude/analytics-browser";

export type EnrichmentPlugin = Types.EnrichmentPlugin;

const load = () => import("@amplitude/analytics-browser");
let kit: Awaited<ReturnType<typeof load>> | undefined;

/** Amplitude's kit for product analytics. It is fetched only by a build that has a key for it. */
export const amplitudeKit = {
  async start(apiKey: string, plugin: EnrichmentPlugin): Promise<void> {
    const loaded = await load();
    await loaded.init(apiKey, {
      autocapture: {
        sessions: true,
        pageViews: false,
        formInteractions: false,
        fileDownloads: false,
        pageUrlEnrichment: false,
      },
      // It would remember a refusal that the player has taken back.
      optOut: false,
      remoteConfig: { fetchRemoteConfig: false },
      enableDiagnostics: false,
    }).promise;
    loaded.add(plugin);
    kit = loaded;
  },
  setOptOut(optOut: boolean): void {
    kit?.setOptOut(optOut);
  },
  track(event: string, props: Record<string, unknown>): void {
    kit?.track(event, props);
  },
  setUserId(id: string): void {
    kit?.setUserId(id);
  },
  setUserProperty(name: string, value: string | number | boolean): void {
    if (kit) kit.identify(new kit.Identify().set(name, value));
  },
  logRevenue(productId: string, price: number, quantity: number): void {
    if (kit) kit.revenue(new kit.Revenue().setProductId(productId).setPrice(price).setQuantity(quantity));
  },
};
