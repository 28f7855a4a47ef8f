// Draws the characters into public/assets: npx tsx art/characters/render.ts [PART_OF_A_PATH ...]
import { execFile } from "node:child_process";
import { mkdir, mkdtemp, rm, stat, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import { picture } from "./pen";
import { type Still, stills } from "./pictures";

const run = promisify(execFile);
const assets = fileURLToPath(new URL("../../public/assets/", import.meta.url));
const work = await mkdtemp(join(tmpdir(), "characters-"));

async function drawPng(svg: string, width: number, height: number, name: string): Promise<string> {
  // The shading looks past the edges, so a wider picture is drawn and then cut.
  const margin = Math.round(width / 8);
  const [source, wide, cut] = ["svg", "wide.png", "png"].map((end) => join(work, `${name}.${end}`)) as [
    string,
    string,
    string,
  ];
  await writeFile(source, svg);
  await run("rsvg-convert", ["-w", `${width + 2 * margin}`, source, "-o", wide]);
  await run("convert", [wide, "-crop", `${width}x${height}+${margin}+${margin}`, "+repage", cut]);
  return cut;
}

async function renderStill({ path, width, height, size, colors, content }: Still): Promise<void> {
  const scale = size / width;
  const png = await drawPng(
    picture(width, height, content(), width / 8),
    size,
    Math.round(height * scale),
    path.replaceAll("/", "_"),
  );
  const target = join(assets, path);
  await mkdir(dirname(target), { recursive: true });
  await run("pngquant", ["--force", "--speed", "1", "--strip", "--output", target, `${colors}`, png]);
  console.log(`${path} ${((await stat(target)).size / 1024).toFixed(1)} KB`);
}

const wanted = process.argv.slice(2);
const queue = stills.filter(({ path }) => wanted.length === 0 || wanted.some((part) => path.includes(part)));
await Promise.all(
  Array.from({ length: 3 }, async () => {
    for (let next = queue.shift(); next; next = queue.shift()) await renderStill(next);
  }),
);
await rm(work, { recursive: true });
