// npm run economy: plays new players forward through hundreds of matches against bots. It prints what they have after
// the first hour, week and months, as content/CURVE.md promises it, and writes players of these ages whose state the
// screens can be looked at with.
import { mkdirSync, writeFileSync } from "node:fs";
import { live, type Moment, medians } from "./economy/life";

const PLAYERS = 20;
const FOLDER = "dist-content/players";

mkdirSync(FOLDER, { recursive: true });
for (const moment of ["first hour", "first week", "three months"] satisfies Moment[]) {
  const file = `${FOLDER}/${moment.replaceAll(" ", "-")}.json`;
  for await (const { save } of live(1, moment, new Date())) writeFileSync(file, save);
  console.log(file);
}
console.log(`Medians of ${PLAYERS} players:`);
console.table(await medians(PLAYERS, "three months"));
