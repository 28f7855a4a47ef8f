// npm run bench: how long the game keeps the page from drawing. A frame is 16.7 ms.
import { create } from "@bufbuild/protobuf";
import { base64Encode } from "@bufbuild/protobuf/wire";
import { PlayerSchema } from "../src/schema/generated/game_pb";
import { Player } from "../src/simulation/player";
import { encodeUtf16LE, encrypt } from "../src/simulation/saveFormat";

const time = { seconds: 1_750_000_000n };
const each = <T>(count: number, make: (index: number) => T) =>
  Object.fromEntries(Array.from({ length: count }, (_, index) => [166_000 + index, make(index)]));

/** A player of some years: 50 KB of text. */
const player = new Player(
  create(PlayerSchema, {
    id: 1n,
    wallet: each(60, (index) => index * 1000),
    flags: Object.fromEntries(
      Array.from({ length: 300 }, (_, index) => [`ftue_complete_script_${index}`, 1]),
    ),
    counters: Object.fromEntries(
      Array.from({ length: 300 }, (_, index) => [`purchased_item_${index}`, index]),
    ),
    achievementStates: each(150, (index) => ({ score: index, tierIndex: 2, createdAt: time })),
    cosmeticsState: {
      tileStates: each(80, () => ({ level: 5 })),
      tilePartsByTileEtid: each(80, (index) => index),
    },
    adRevenueRecords: each(6, () => ({
      records: Array.from({ length: 50 }, () => ({ observedCpm: 12.5, recordedOn: time })),
    })),
  }),
);

function measure(name: string, work: () => unknown): void {
  for (let warmUp = 0; warmUp < 20; warmUp++) work();
  const times = Array.from({ length: 50 }, () => {
    const begun = performance.now();
    work();
    return performance.now() - begun;
  }).sort((a, b) => a - b);
  console.log(`${name}: ${times[25]!.toFixed(2)} ms, at worst ${times.at(-1)!.toFixed(2)} ms`);
}

const text = player.toJson();
const save = await encrypt(text);
console.log(`Player of ${(text.length / 1024).toFixed(0)} KB`);
measure("  text", () => player.toJson());
measure("  bytes", () => encodeUtf16LE(text));
measure("  base64", () => base64Encode(save));
