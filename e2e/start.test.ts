import { expect, test } from "vitest";
import { openGame, phone } from "./browser";

test("the page opens without complaint", async () => {
  const { page, errors } = await openGame(phone);
  await page.getByRole("heading", { name: "Vennmoor" }).waitFor();
  expect(errors).toEqual([]);
});
