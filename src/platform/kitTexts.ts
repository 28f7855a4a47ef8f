import { appInfo } from "./appInfo";
import { device } from "./device";

/** What the kits on a phone write down for one another. Only texts: over a number Android would end the app. */
export const kitTexts = {
  async get(key: string): Promise<string | null> {
    const group = device.platform === "ios" ? "NativeStorage" : `${await appInfo.packageId()}_preferences`;
    const { Preferences } = await import("@capacitor/preferences");
    // The phone takes calls in their order: nobody else's can come between these three.
    Preferences.configure({ group });
    const answer = Preferences.get({ key });
    Preferences.configure({});
    return (await answer).value;
  },
};
