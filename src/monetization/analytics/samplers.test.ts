/*
 * Checks how the percentage sampler places an account between 0 and 100, and which of several
 * configured rates applies to an event.
 */
import { expect, test } from "vitest";
import { UserPercentageAnalyticsSampler } from "./analyticsSamplers";

// The last two digits are the whole part, and those before them, read backwards, the decimals:
// 123456 gives 56 and 4321. The sign doesn't count.
test.each([
  [123456, 56.4321],
  [-123456, 56.4321],
  [7, 7],
  [100, 0.1],
  [100000, 0.0001],
  [987654321, 21.3456789],
])("account %i is sampled below its own value, on every device", (id, value) => {
  const sampler = new UserPercentageAnalyticsSampler();
  sampler.setUserId(id);
  const firesAt = (BaseSampleRate: number) => {
    sampler.loadInstrumentConfig({ BaseSampleRate });
    return sampler.shouldFireCount("any").shouldFire && sampler.isGloballySampled();
  };
  // A rate equal to the value is not enough; the least bit more is.
  expect([firesAt(value), firesAt(value + 1e-9)]).toEqual([false, true]);
});

test("a rule for an event counts more than one for all, and the first more than later ones", () => {
  const sampler = new UserPercentageAnalyticsSampler(20);
  sampler.loadInstrumentConfig({
    BaseSampleRate: "5",
    Samplers: [
      { Action: "*", Rate: 10 },
      { Action: "fps", Rate: "abc" },
      { Action: "fps" },
      { Action: "fps", Rate: "25" },
      { Action: "fps", Rate: 0 },
    ],
  });
  // The rules with "abc" and without a rate are passed over; "25" is read as a number.
  expect(sampler.shouldFireCount("fps")).toEqual({ shouldFire: true, sampleRate: 25 });
  expect(sampler.shouldFireCount("dau")).toEqual({ shouldFire: false, sampleRate: 10 });
  expect(sampler.getGlobalSampleRate()).toBe(100);
  sampler.loadInstrumentConfig({ Enabled: false });
  expect(sampler.shouldFireCount("fps")).toEqual({ shouldFire: false, sampleRate: 0 });
});
