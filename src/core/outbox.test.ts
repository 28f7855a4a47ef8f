/*
 * Checks when the outbox marks a request as repeated, by recording each note and flag that reaches
 * ask.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { replaceService } from "../platform/replaceService";
import { storageOn } from "../platform/testStorage";
import { webStorage } from "../platform/webStorage";
import { Outbox } from "./outbox";

let restore: () => void;
beforeAll(() => {
  // Both outboxes work on this one storage, so the second can find what the first left.
  restore = replaceService(webStorage, storageOn(new Map()));
});
afterAll(() => restore());

test("a request is repeated once anything may have gone out under its key, be it another note or in another run", async () => {
  const asked: [note: number, isRepeated: boolean][] = [];
  // While this is undefined, the next send under the same key is expected to count as repeated;
  // after true it starts fresh.
  let answer: true | undefined;
  const start = () => {
    const outbox = new Outbox<string, number, true>({
      ask: async (_, note, isRepeated) => {
        asked.push([note, isRepeated]);
        return answer;
      },
      settle: () => true,
    });
    outbox.open("claims");
    return outbox;
  };
  const first = start();
  await first.send("prize", 1);
  await first.send("prize", 2);
  // Opened under the same name, this outbox plays the next run.
  const second = start();
  answer = true;
  await second.send("prize", 3);
  await second.send("prize", 4);
  expect(asked).toEqual([
    [1, false],
    [2, true],
    [3, true],
    [4, false],
  ]);
});
