// The house of src/: each folder stands on those before it. It imports nothing from a later one and asks none of the
// managers that are declared there.
import { readdirSync, readFileSync } from "node:fs";
import { dirname, join } from "node:path/posix";

/**
 * The order is the rule: a place in this list is a floor's height, from schema at 0 to main.tsx at
 * 11.
 */
const floors =
  "schema platform core simulation monetization live ui match screens devtools app main.tsx".split(" ");
/**
 * src/ui/a.ts gives "ui", so 6. A folder that isn't listed gives -1: it may be used by all, but
 * may itself use nothing that is listed.
 */
const floorOf = (path) => floors.indexOf(path.split("/")[1]);

const sources = readdirSync("src", { recursive: true })
  .map((path) => `src/${path.replaceAll("\\", "/")}`)
  .filter((path) => /\.tsx?$/.test(path) && !/\/generated\/|\.test\.|\/test[A-Z]/.test(path))
  .map((path) => ({ path, text: readFileSync(path, "utf8").replace(/\/\*[\s\S]*?\*\/|\/\/ .*/g, "") }));

/**
 * From a manager's name to the file whose Services interface declares it; that file's floor is the
 * manager's.
 */
const homes = new Map();
for (const { path, text } of sources)
  for (const [, members] of text.matchAll(/interface Services \{([^}]*)\}/g))
    for (const [, member] of members.matchAll(/(\w+)\??:/g)) homes.set(member, path);

const imports = /(?:from |import |import\()"(\.[^"]+)"/g;
const managers = /services\.(\w+)|\{([^{}]*)\} = services;|isProvided\("(\w+)"\)/g;

/**
 * Yields what a file leans on, with the path where that lives. Groups that didn't match join as
 * empty text, and words that no Services interface declares, such as local names in a
 * destructuring, are dropped.
 */
function* supportsOf({ path, text }) {
  for (const [, target] of text.matchAll(imports)) yield [target, join(dirname(path), target)];
  for (const [, ...names] of text.matchAll(managers))
    for (const member of names.join().split(/\W+/))
      if (homes.has(member)) yield [`services.${member}`, homes.get(member)];
}

/**
 * A set, so that a file which uses the same manager twice is reported once.
 */
const offences = new Set();
for (const source of sources)
  for (const [what, home] of supportsOf(source))
    if (floorOf(home) > floorOf(source.path))
      offences.add(`${source.path} uses ${what}, which belongs to ${home.split("/")[1]}, a later floor.`);

for (const offence of offences) console.error(offence);
process.exit(offences.size > 0 ? 1 : 0);
