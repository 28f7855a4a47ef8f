import type { Page } from "playwright-core";
import { expect, inject, test } from "vitest";
import { newDevice, phone } from "../browser";
import { playForAWeek, playOnAs } from "../savedPlayer";
import { Bridge, type NativeSide } from "./bridge";
import { createPhone, createSleepyPhone, PRICE } from "./nativeSide";

async function openApp(side: NativeSide, platform: "android" | "ios" = "android") {
  const bridge = new Bridge(platform, inject("phoneFolder"));
  // The backend is on this machine, which a page from elsewhere may not call unasked.
  const device = await newDevice({ ...phone, permissions: ["local-network-access"] });
  const page = await bridge.open(device, side);
  const errors: string[] = [];
  page.on("pageerror", (error) => errors.push(String(error)));
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true }).first();
  return { page, bridge, errors, button };
}

const priceTag = (page: Page, price: string | RegExp) => page.getByRole("button", { name: price }).first();

test("the app starts, opens a match and sells something, and asks the phone only for what it has", async () => {
  const consumed: unknown[] = [];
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
  await priceTag(page, /^\$/).waitFor();
  wake();
  await priceTag(page, PRICE).waitFor();
});

test("on iOS the app asks whether it may track the player, starts, and asks the phone only for what it has", async () => {
  const asked: string[] = [];
  const side: NativeSide = {
    ...createPhone(),
    "Adjust.getAppTrackingAuthorizationStatus": () => 0,
    "Adjust.requestAppTrackingAuthorization": () => {
      asked.push("may we track you?");
      return 2;
    },
  };
  const { page, bridge, errors, button } = await openApp(side, "ios");
  await button("Play").waitFor();
  await playOnAs(page, (await playForAWeek()).toJson());
  await button("Shop").click();
  await priceTag(page, /^\$/).waitFor();
  expect(asked).not.toEqual([]);
  expect([...bridge.unknown]).toEqual([]);
  expect(errors).toEqual([]);
});
