/*
 * Holds the published files under public against what the program asks for, reading them straight
 * from disk. Picture paths come from three sources: patterns spelled out here, paths found in the
 * source text, and the list from the content. The path checks gather the wrong entries into a list
 * and compare it with an empty one, so a failure names the files at fault. Further tests limit the
 * total size, measure the ships' pictures and turn the die's model to see its faces.
 */
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { join } from "node:path";
import { Euler, type Mesh, Vector3 } from "three";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { describe, expect, test } from "vitest";
import { pictures } from "../content/pictures";
import { SfxId } from "../src/core/sound/sfxId";

const root = join(import.meta.dirname, "..");
const published = (path: string) => join(root, "public", path);
/**
 * An entry's name holds no folder, so it is joined to the entry's own parent and not to the folder
 * the search began in.
 */
const filesUnder = (folder: string) =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name));

/** "a{1,2}.png" gives "a1.png" and "a2.png". */
const spread = (pattern: string): string[] => {
  // Expands the first pair of braces and calls itself for what is left, so
  // "{Blue,Red}{Cannon,Bullet}" gives four names. A pattern without braces ends the recursion as a
  // list of one.
  const [all, choices] = pattern.match(/\{([^}]*)\}/) ?? [];
  return all ? choices!.split(",").flatMap((choice) => spread(pattern.replace(all, choice))) : [pattern];
};

/**
 * Calling join without a separator puts commas between the numbers, which is the form spread
 * splits: 3 gives "01,02,03".
 */
const numbers = (count: number) =>
  Array.from({ length: count }, (_, i) => String(i + 1).padStart(2, "0")).join();
/**
 * Put into a template string, this list of twelve turns into text with commas, so it too fits
 * between braces.
 */
const tiers = ["Beginner", "Rookie", "Professional", "Genius"].flatMap((tier) =>
  [1, 2, 3].map((n) => tier + n),
);

/** What the program asks for by names that it puts together. */
const composed = [
  `Leagues/{Divisions,Trophies}/{${tiers},Champion}.png`,
  `avatars/avatar_{${numbers(30)}}.png`,
  "chests/chest_{wood,silver,gold,supergold,superdupergold}.png",
  "common/{BackIcon,HelpIcon,check,lock}.svg",
  "common/narrator/narrator_{idle,point,thumbsup,wink}.{gif,png}",
  `duel-journey/help/Help{${numbers(3)}}.png`,
  "freecash/{CreditCards,ReRollIcon,bonusBOX,freecashlogo_icon,logo_freecash}.png",
  "game/LetterTrayBackground.png",
  "korvane/{Blue,Red}{Cannon,Bullet}.png",
  "korvane/Cross{Blue,Red}.png",
  "korvane/Ship{0,1,2,3}.png",
  "korvane/{FlagDetected,Target}.png",
  "prize-wheel/wheel_{background,frame}_{standard,deluxe}.png",
  "prize-wheel/{arrow_pointer,jackpot_indicator}.png",
  "win-streak/Streak_{0,1,2,3,4,5}.png",
]
  .flatMap(spread)
  .map((path) => `assets/${path}`);

/** Paths that stand whole in the code. The gallery of components shows a missing one. */
const named = filesUnder(join(root, "src"))
  .filter((file) => /\.(tsx?|css)$/.test(file) && !/\.test\.|gallery/.test(file))
  .flatMap((file) => readFileSync(file, "utf8").match(/(?<=["'`(]\/)assets\/[\w/-]+\.\w+/g) ?? []);

/**
 * First characters of a file for each ending. They are compared with text read as latin1, where
 * one byte is one character, so "\x89" matches the byte 0x89.
 */
const beginnings: Record<string, string> = {
  png: "\x89PNG",
  gif: "GIF89a",
  glb: "glTF",
  svg: "<svg",
  webp: "RIFF",
};

test("every picture that code and content name is there, in its form", () => {
  const wrong = [...new Set([...composed, ...named, ...pictures])].filter((path) => {
    // Must come before the read, which throws for a missing file and would end the test without
    // the full list.
    if (!existsSync(published(path))) return true;
    // An ending that beginnings lacks yields undefined, which startsWith looks for as the word
    // "undefined". Such a picture is reported until its ending is added.
    return !readFileSync(published(path), "latin1").startsWith(beginnings[path.split(".").pop()!]!);
  });
  expect(wrong).toEqual([]);
});

test("every sound is there as MP3", () => {
  const wrong = Object.values(SfxId).filter((id) => {
    const path = published(`game/audio/sfx/${id}.mp3`);
    // An MP3 begins with an ID3 tag or directly with a frame, whose first eleven bits are set:
    // 0xff, then a byte from 0xe0 up.
    return !existsSync(path) || !/^(ID3|\xff[\xe0-\xff])/.test(readFileSync(path, "latin1"));
  });
  expect(wrong).toEqual([]);
});

test("all pictures together stay light enough for a phone", () => {
  // Counts all files below assets, the die's model included.
  const sizes = filesUnder(published("assets")).map((path) => statSync(path).size);
  expect(sizes.reduce((sum, size) => sum + size, 0)).toBeLessThan(8 * 1024 * 1024);
});

test("a ship's picture is as long as its cells", () => {
  const sizes = [0, 1, 2, 3].map((n) => {
    // A PNG holds its width at byte 16 and its height at byte 20, both big-endian.
    const header = readFileSync(published(`assets/korvane/Ship${n}.png`));
    return [header.readUInt32BE(16), header.readUInt32BE(20)];
  });
  // Three pixels to a unit: the width is 46 * 3 = 138, and a length of 96 gives a height of 288.
  expect(sizes).toEqual([46, 96, 146, 196].map((length) => [138, length * 3]));
});

describe("the die", async () => {
  const file = readFileSync(published("assets/dice-skins/dice.glb"));
  // A Buffer can be a window on a larger shared ArrayBuffer, so its own stretch is cut out before
  // parsing.
  const bytes = file.buffer.slice(file.byteOffset, file.byteOffset + file.byteLength);
  const { scene } = await new GLTFLoader().parseAsync(bytes as ArrayBuffer, "");
  const mesh = (material: string) =>
    scene.children.find(
      (child) => ((child as Mesh).material as { name?: string })?.name === material,
    ) as Mesh;

  const quarter = Math.PI / 2;
  test.each<[face: number, turn: [number, number, number]]>([
    [1, [-quarter, 0, 0]],
    [2, [0, 0, -quarter]],
    [3, [Math.PI, 0, 0]],
    [4, [0, 0, 0]],
    [5, [0, 0, quarter]],
    [6, [quarter, 0, 0]],
  ])("shows %i on top when it is turned to it", (face, turn) => {
    const points = mesh("Dots").geometry.getAttribute("position");
    const turned = Array.from({ length: points.count }, (_, i) =>
      new Vector3().fromBufferAttribute(points, i).applyEuler(new Euler(...turn)),
    );
    // A die has 1 + 2 + ... + 6 = 21 dots. With equally many points in each dot, the upper face
    // must hold face/21 of them, and the dots of the other faces must stay at or below 0.4.
    expect(turned.filter((point) => point.y > 0.4).length).toBe((turned.length / 21) * face);
  });

  test("has a body with places for a texture", () => {
    expect(mesh("Cube").geometry.getAttribute("uv")).toBeDefined();
  });
});
