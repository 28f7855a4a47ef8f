import { device } from "./device";

/** Shows a page over the game; in a browser, beside it. */
export const inAppBrowser = {
  async open(url: string): Promise<void> {
    if (device.isNative) await (await import("@capacitor/browser")).Browser.open({ url });
    else window.open(url, "_blank", "noopener");
  },
};
