import { services } from "../../core/services";
import { kitTexts } from "../../platform/kitTexts";
import { IAB_KEY_PURPOSE_CONSENTS } from "./iabConsent";

/** What each switch of the privacy settings stands for, by the industry's numbers for what data are used for. */
const switches = [
  // In this order attribution still passes the first refusal on before the second ends it.
  { refusal: "PersonalizedAdsOptOut", uses: [1, 3, 4] },
  { refusal: "AnalyticsOptOut", uses: [1] },
];

const HEARD = "ConsentFormAnswers";

/**
 * What the player answered in the consent form turns the switches of the privacy settings: what they said last holds,
 * wherever they said it. While no form was shown, only answers count that were never heard: the game had ended too early.
 */
export async function followForm(wasShown: boolean): Promise<void> {
  const answers = await kitTexts.get(IAB_KEY_PURPOSE_CONSENTS);
  if (typeof answers !== "string") return;
  const { preferences } = services;
  await preferences.init();
  if (!wasShown && preferences.GetString(HEARD, "none") === answers) return;
  for (const { refusal, uses } of switches) {
    preferences.SetBool(refusal, !uses.every((use) => answers[use - 1] === "1"));
  }
  preferences.SetString(HEARD, answers);
}
