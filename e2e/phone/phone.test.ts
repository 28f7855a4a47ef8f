/*
 * Plays the finished phone app in a browser page, with a table of functions, keyed by plugin and
 * method, standing in for the phone's native side. openApp puts such a table behind a Bridge and
 * opens the page through it; the tests then press buttons and compare what their own native
 * functions recorded. Those that need a player with some history first wait for Play and then call
 * playOnAs, which relies on a page that has started once and reloads it. The CocoaPods test opens
 * no page and only reads files from the project folder.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, inject, test } from "vitest";
import { newDevice, phone } from "../browser";
import { playForAWeek, playOnAs } from "../savedPlayer";
import { Bridge, type NativeSide } from "./bridge";
import { createPhone, createSleepyPhone, PRICE } from "./nativeSide";

/**
 * Page errors are collected, not thrown, so a test that cares has to compare the list with an
 * empty one at its end.
 */
async function openApp(side: NativeSide, platform: "android" | "ios" = "android") {
  const bridge = new Bridge(platform, inject("phoneFolder"));
  // The backend is on this machine, which a page from elsewhere may not call unasked.
  const device = await newDevice({ ...phone, permissions: ["local-network-access"] });
  const page = await bridge.open(device, side);
  const errors: string[] = [];
  page.on("pageerror", (error) => errors.push(String(error)));
  // Playwright ignores exact for a regular expression, so patterns bring their own anchors. Taking
  // the first keeps strict mode from failing where several buttons match.
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true }).first();
  return { page, bridge, errors, button };
}

/**
 * Without exact a string matches any part of the name, so a button that says more than its price
 * is found too.
 */
const priceTag = (page: Page, price: string | RegExp) => page.getByRole("button", { name: price }).first();

test("the app starts, opens a match and sells something, and asks the phone only for what it has", async () => {
  const consumed: unknown[] = [];
  // Later keys win in an object literal, so the function below replaces whatever createPhone has
  // under that name. Its void keeps the new length that push returns from going back to the app as
  // an answer.
  const side: NativeSide = {
    ...createPhone(),
    "InAppBillingPlugin.consumePurchase": ({ args }) => void consumed.push(args[0]),
  };
  const { page, bridge, errors, button } = await openApp(side);
  await button("Play").waitFor();
  await playOnAs(page, (await playForAWeek()).toJson());

  await button(/^new game$/i).click();
  await button("Deploy Your Fleet").click();
  await button("Auto-Place").click();
  await button("Save & Play").click();
  await button("ROLL").click();
  await page.getByText("Select dice to target").waitFor();
  await button("Back").click();
  await button("Shop").click();
  await priceTag(page, PRICE).click();
  // Only when the player has it, and is saved.
  await expect.poll(() => consumed, { timeout: 20_000 }).toEqual(["bought"]);
  expect([...bridge.unknown]).toEqual([]);
  expect(errors).toEqual([]);
});

test("store, ad network and attribution hold up nobody, and the shop fills itself when they answer", async () => {
  const { side, wake } = createSleepyPhone();
  const { page, button } = await openApp(side);
  await button("Play").waitFor({ timeout: 25_000 });
  await playOnAs(page, (await playForAWeek()).toJson());
  await button("Shop").click();
  // While the native side is silent, the shop must already show a price in dollars. After wake the
  // same page has to arrive at PRICE, without a reload or a second visit to the shop.
  await priceTag(page, /^\$/).waitFor();
  await button("Watch Open").click();
  await page.getByRole("dialog", { name: "No Video Right Now" }).waitFor();
  await button("OK").click();
  wake();
  await priceTag(page, PRICE).waitFor();
});

test("the back button leads out of whatever is open, then to the lobby, and from there out of the game", async () => {
  let leavings = 0;
  const { page, bridge, button } = await openApp({
    ...createPhone(),
    "App.minimizeApp": () => void leavings++,
  });
  const press = () => bridge.fire("App.backButton", { canGoBack: false });
  const goBack = async () => {
    await page.waitForTimeout(500); // what has just come up or gone takes no presses yet
    press();
  };
  await button("Play").waitFor();
  // Nothing is open in the lobby yet, so this first press already leaves the game.
  await goBack();
  await expect.poll(() => leavings).toBe(1);

  await playOnAs(page, (await playForAWeek()).toJson());
  await button(/^new game$/i).click();
  await button("Settings").click();
  const settings = page.getByRole("dialog", { name: "Settings" });
  await settings.waitFor();
  await goBack();
  // Comes without the pause, right behind the press that closes the settings. The Settings button
  // must still be there afterwards, which shows that the extra press didn't also leave the screen
  // beneath.
  press(); // one too many
  await settings.waitFor({ state: "detached" });
  await button("Settings").waitFor();
  await goBack();
  await button("Shop").click();
  await priceTag(page, PRICE).waitFor();
  await goBack();
  await button(/^new game$/i).waitFor();
  // None of the four presses since the first leaving has left the game again; the next one, from
  // the lobby, makes it two.
  expect(leavings).toBe(1);
  await goBack();
  await expect.poll(() => leavings).toBe(2);
});

test("CocoaPods installs what the finished project names", () => {
  const [asked, installed] = ["Podfile", "Podfile.installed"].map((file) =>
    readFileSync(join(inject("phoneFolder"), "app/ios/ios/App", file), "utf8"),
  );
  expect(asked).toContain("platform :ios, '16.4'");
  // The whole texts are compared, so any difference between the two files fails, down to a blank
  // line.
  expect(installed).toBe(asked);
});

test("on iOS the app asks a newcomer one question at a time, hears a refusal, and asks the phone only for what it has", async () => {
  const asked: string[] = [];
  // Notes the question at once and its answer half a second later. Were two asked together, the
  // list would hold two questions in a row instead of a question and "answered" by turns.
  const ask = (question: string, answer: unknown) => async () => {
    asked.push(question);
    await new Promise((thinking) => setTimeout(thinking, 500));
    asked.push("answered");
    return answer;
  };
  const consent = { canRequestAds: false, status: "REQUIRED", privacyOptionsRequirementStatus: "REQUIRED" };
  // Stays empty as long as the app neither enables analytics nor starts attribution. A call of
  // setEnabled that turns analytics off isn't counted.
  const collected: unknown[] = [];
  const side: NativeSide = {
    ...createPhone({ "NativeStorage IABTCF_PurposeConsents": "0000000000" }),
    "FirebaseAnalytics.setEnabled": ({ options }) => void (options.enabled && collected.push("analytics")),
    "Adjust.initSdk": () => void collected.push("attribution"),
    "AdMob.requestConsentInfo": () => consent,
    "AdMob.showConsentForm": ask("personalized ads?", { ...consent, canRequestAds: true }),
    "Adjust.getAppTrackingAuthorizationStatus": () => 0,
    "Adjust.requestAppTrackingAuthorization": ask("tracking?", 2),
    "PushNotifications.checkPermissions": () => ({ receive: "prompt" }),
    "PushNotifications.requestPermissions": ask("notifications?", { receive: "granted" }),
  };
  const { page, bridge, errors, button } = await openApp(side, "ios");
  await button("Play").waitFor();
  const questions = ["personalized ads?", "tracking?", "notifications?"];
  // There is no polling here: all three questions must be over by the time Play shows, which makes
  // six entries in this order.
  expect(asked).toEqual(questions.flatMap((question) => [question, "answered"]));
  await playOnAs(page, (await playForAWeek()).toJson());
  await button("Shop").click();
  await priceTag(page, /^\$/).waitFor();
  // The app has started twice by now, as playOnAs reloads the page, and the list lives in the
  // test's process, so collecting in either start would show.
  expect(collected).toEqual([]);
  expect([...bridge.unknown]).toEqual([]);
  expect(errors).toEqual([]);
});
