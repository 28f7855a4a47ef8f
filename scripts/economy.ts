// npm run economy: plays new players forward through hundreds of matches against bots. It prints what they have after
// the first hour, week and months, as content/CURVE.md promises it, and writes players of these ages whose state the
// screens can be looked at with.
import { mkdirSync, writeFileSync } from "node:fs";
import { gameState } from "../src/simulation/gameState";
import { live, type Moment, medians } from "./economy/life";

const PLAYERS = 20;
const FOLDER = "dist-content/players";

mkdirSync(FOLDER, { recursive: true });
for (const age of ["first hour", "first week", "three months", "half a year"] satisfies Moment[]) {
  for await (const { moment } of live(3, age, { end: new Date(), unclaimed: 8 })) {
    if (moment !== age) continue;
    const file = `${FOLDER}/${age.replaceAll(" ", "-")}.json`;
    writeFileSync(file, gameState.player.toJson());
    console.log(file);
  }
}
console.log(`Medians of ${PLAYERS} players:`);
console.table(await medians(PLAYERS, "half a year"));
