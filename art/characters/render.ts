// Draws the characters into public/assets: npx tsx art/characters/render.ts [PART_OF_A_PATH ...]
import { execFile } from "node:child_process";
import { mkdir, mkdtemp, rm, stat, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import { picture } from "./pen";
import { type Film, films, type Still, stills } from "./pictures";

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
  await run("pngquant", [
    "--force",
    "--speed",
    "1",
    "--strip",
    "--output",
    await target(path),
    `${colors}`,
    png,
  ]);
}

/** A GIF knows no half transparent pixels and is smallest when all frames share one small palette. */
async function renderFilm({
  path,
  width,
  height,
  size,
  colors,
  frames,
  pause,
  content,
}: Film): Promise<void> {
  const name = path.replaceAll("/", "_");
  const pngs: string[] = [];
  for (let i = 0; i < frames; i++)
    pngs.push(
      await drawPng(picture(width, height, content(i / frames), width / 8), size, size, `${name}-${i}`),
    );
  const [strip, few] = [join(work, `${name}-strip.png`), join(work, `${name}-few.png`)];
  await run("convert", [...pngs, "-channel", "A", "-threshold", "50%", "+channel", "-append", strip]);
  await run("pngquant", ["--nofs", "--speed", "1", "--output", few, `${colors}`, strip]);
  await run("convert", [
    few,
    "-crop",
    `${size}x${size}`,
    "+repage",
    "+adjoin",
    join(work, `${name}-%02d.gif`),
  ]);
  const gifs = pngs.map((_, i) => join(work, `${name}-${`${i}`.padStart(2, "0")}.gif`));
  const options = [
    "--no-warnings",
    "-d",
    `${pause}`,
    "--loop",
    "--disposal",
    "background",
    "--lossy=35",
    "-O3",
  ];
  await run("gifsicle", [...options, ...gifs, "-o", await target(path)]);
}

async function target(path: string): Promise<string> {
  const file = join(assets, path);
  await mkdir(dirname(file), { recursive: true });
  return file;
}

const wanted = process.argv.slice(2);
const jobs = [
  ...stills.map((still) => ({ path: still.path, draw: () => renderStill(still) })),
  ...films.map((film) => ({ path: film.path, draw: () => renderFilm(film) })),
].filter(({ path }) => wanted.length === 0 || wanted.some((part) => path.includes(part)));
await Promise.all(
  Array.from({ length: 4 }, async () => {
    for (let job = jobs.shift(); job; job = jobs.shift()) {
      await job.draw();
      console.log(`${job.path} ${((await stat(join(assets, job.path))).size / 1024).toFixed(1)} KB`);
    }
  }),
);
await rm(work, { recursive: true });
