// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { replaceService } from "./replaceService";
import { runtime } from "./runtime";
import { webAudio } from "./webAudio";

/**
 * Holds file paths: the fake fetch gives the path back as its bytes, the fake decoder passes it on
 * as the buffer, and start records it here.
 */
const started: string[] = [];

class FakeContext {
  state = "running";
  destination = {};
  resume = async () => {};
  decodeAudioData = async (bytes: string) => bytes;
}
/**
 * Serves as source and as gain node. A gain node gets no buffer, which does no harm because only
 * the source is started.
 */
class FakeNode {
  constructor(
    _: FakeContext,
    private readonly options: { buffer: string },
  ) {}
  connect = (next: unknown) => next;
  start = () => started.push(this.options.buffer);
}

test("a browser without Web Audio stays silent, and fetches nothing for it", async () => {
  const fetched = vi.fn();
  replaceService(runtime, { fetch: fetched });
  await webAudio.play("click", 1);
  await webAudio.loadWhenIdle(["click"]);
  expect(fetched).not.toHaveBeenCalled();
});

test("each sound is fetched once, and none sounds long after its moment", async () => {
  let now = 0;
  const fetched = vi.fn(async (path: string) => {
    return { ok: true, arrayBuffer: async () => path } as unknown as Response;
  });
  replaceService(runtime, { monotonic: () => now, fetch: fetched });
  for (const name of ["AudioContext", "OfflineAudioContext"]) vi.stubGlobal(name, FakeContext);
  for (const name of ["AudioBufferSourceNode", "GainNode"]) vi.stubGlobal(name, FakeNode);

  const greeting = webAudio.play("greeting", 1);
  now = 5000;
  const click = webAudio.play("click", 1);
  // Both files load before any touch, but play also waits for the output, so nothing has started.
  await vi.waitFor(() => expect(fetched).toHaveBeenCalledTimes(2));
  expect(started).toEqual([]);

  // The touch starts the output at 5000. The greeting was asked for at 0 and is 5000 ms late, over
  // the limit of 400, so it is dropped; the click is 0 ms late and sounds.
  dispatchEvent(new Event("touchend"));
  await Promise.all([greeting, click]);
  expect(started).toEqual(["click"]);

  // A failed load leaves the cache, so dice is fetched again: greeting, click, dice and dice make
  // 4 calls.
  fetched.mockRejectedValueOnce(new Error("offline"));
  await expect(webAudio.play("dice", 1)).rejects.toThrow("offline");
  await webAudio.loadWhenIdle(["click", "dice", "greeting"]);
  await webAudio.play("dice", 1);
  expect(started).toEqual(["click", "dice"]);
  expect(fetched).toHaveBeenCalledTimes(4);
});
