// npm run bench: how much the game fetches, how soon it answers, how long a save keeps the page from drawing (a frame
// is 16.7 ms), and how fast the rules play.
import { base64Encode } from "@bufbuild/protobuf/wire";
import { playBotMatch } from "../src/match/rules/playMatch";
import { encrypt } from "../src/simulation/saves/saveFormat";
import type { MatchStart } from "./bench/match";
import { measurePage } from "./bench/page";
import { oldPlayer } from "./bench/player";

const say = (what: string, usual: number, worst: number) =>
  console.log(`${what}: ${usual.toFixed(2)} ms, at worst ${worst.toFixed(2)} ms`);

/**
 * Twenty untimed runs come first, so that compiling and cold caches don't count. Of the 50 sorted
 * times, index 25 is the upper of the two middle ones.
 */
function measure(what: string, work: () => unknown): void {
  for (let warmUp = 0; warmUp < 20; warmUp++) work();
  const times = Array.from({ length: 50 }, () => {
    const begun = performance.now();
    work();
    return performance.now() - begun;
  }).sort((a, b) => a - b);
  say(what, times[25]!, times.at(-1)!);
}

const { firstPaint, lobby, match, toLobby, toBarePage, matchStarts } = await measurePage();
console.log("Compressed script and style");
for (const [what, size] of Object.entries({ "first paint": firstPaint, lobby, match })) {
  console.log(`  ${what}: ${size.toFixed(0)} KB`);
}
console.log("On a cheap phone, from the page to the first answered tap");
for (const [what, times] of Object.entries({
  lobby: toLobby,
  "bare page with the match engine": toBarePage,
})) {
  // These times come sorted from measurePage: with 25 loads, 25 >> 1 is 12, the thirteenth and so
  // the median.
  say(`  ${what}`, times[times.length >> 1]!, times.at(-1)!);
}
console.log('From "New Game" on');
for (const [index, which] of ["first", "second"].entries()) {
  for (const [measure, what] of Object.entries({
    answered: "match to be seen",
    fleet: "fleet to be placed",
    boards: "boards ready",
    longestTask: "longest wait of a tap",
  })) {
    // Each pair holds a first and a second match, so index compares like with like across the
    // pairs. They come in order of play and must be sorted here. In this loop measure is a key,
    // and hides the function above.
    const times = matchStarts.map((pair) => pair[index]![measure as keyof MatchStart]).sort((a, b) => a - b);
    say(`  ${which} match, ${what}`, times[times.length >> 1]!, times.at(-1)!);
  }
  console.log(
    `  ${which} match, textures until then: ${matchStarts[0]![index]!.textureMegabytes.toFixed(1)} MB`,
  );
}

/**
 * Text and save are made once, so that cipher and base64 are each timed without the step before.
 */
const text = oldPlayer.toJson();
const save = encrypt(text);
console.log(`Save of a player of ${(text.length / 1024).toFixed(0)} KB`);
measure("  text", () => oldPlayer.toJson());
measure("  cipher", () => encrypt(text));
measure("  base64", () => base64Encode(save));

let matches = 0;
const begun = performance.now();
// The clock is read only between matches, so the last may end after the second is over.
for (; performance.now() - begun < 1000; matches++) playBotMatch(Math.random);
console.log(`Matches against a bot: ${matches} a second`);
process.exit();
