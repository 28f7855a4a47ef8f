// Draws the characters into public/assets: art/render.sh characters [PART_OF_A_PATH ...]
import { execFile } from "node:child_process";
import { mkdir, mkdtemp, rm, stat, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import { picture } from "./pen";
import { type Film, type Frame, films, type Still, stills } from "./pictures";

const assets = fileURLToPath(new URL("../../public/assets/", import.meta.url));
/**
 * Intermediate names need to be unique only within one run, since mkdtemp makes a new folder each
 * time.
 */
const work = await mkdtemp(join(tmpdir(), "characters-"));

/** Runs a program on files in the work folder. */
const run = (command: string, ...files: string[]) => {
  // The command is cut at each space, so a word that may contain one, such as the full path from
  // target, has to come in `files`. No shell takes part, hence `%02d` reaches convert as it
  // stands.
  const [program, ...words] = command.split(" ") as [string, ...string[]];
  return promisify(execFile)(program, [...words, ...files], { cwd: work });
};

/** Draws one frame as NAME.png. */
async function draw(name: string, { width, height, size }: Frame, content: string): Promise<void> {
  // The shading looks past the edges, so a wider picture is drawn and then cut.
  await writeFile(join(work, `${name}.svg`), picture(width, height, content, width / 8));
  // An eighth of the width in pixels, to match the width / 8 in drawing units above. At a size of
  // 720 the picture is drawn 900 wide and cut from 90 on.
  const margin = size / 8;
  await run(`rsvg-convert -w ${size + 2 * margin} ${name}.svg -o ${name}-wide.png`);
  const cut = `${size}x${Math.round((height * size) / width)}+${margin}+${margin}`;
  await run(`convert ${name}-wide.png -crop ${cut} +repage ${name}.png`);
}

const nameOf = (path: string) => path.replaceAll("/", "_");

async function renderStill(still: Still): Promise<void> {
  const name = nameOf(still.path);
  await draw(name, still, still.content());
  const dots = still.even ? "--nofs " : "";
  const pack = still.path.endsWith(".webp")
    ? `cwebp -quiet -m 6 -q 80 ${name}.png -o`
    : `pngquant --force --speed 1 --strip ${dots}${still.colors} ${name}.png --output`;
  await run(pack, await target(still.path));
}

/** A GIF knows no half transparent pixels, and is smallest when all frames share one small palette. */
async function renderFilm(film: Film): Promise<void> {
  const name = nameOf(film.path);
  const frames = Array.from({ length: film.frames }, (_, i) => `${name}-${`${i}`.padStart(2, "0")}`);
  // The moment runs from 0 to just below 1: with 8 frames the last is 0.875, so a loop does not
  // show its first picture twice.
  for (const [i, frame] of frames.entries()) await draw(frame, film, film.content(i / film.frames));
  // Stacking the frames in one column lets pngquant choose a single palette for them all. The
  // column is then cut into squares again, so a film must be as high as it is wide.
  await run(
    "convert",
    ...frames.map((frame) => `${frame}.png`),
    ..."-channel A -threshold 50% +channel -append +repage".split(" "),
    `${name}.png`,
  );
  await run(`pngquant --nofs --speed 1 ${film.colors} ${name}.png --output ${name}-few.png`);
  await run(`convert ${name}-few.png -crop ${film.size}x${film.size} +repage +adjoin ${name}-%02d.gif`);
  await run(
    `gifsicle --no-warnings -d ${film.pause} --loop --disposal background --lossy=35 -O3 -o`,
    await target(film.path),
    ...frames.map((frame) => `${frame}.gif`),
  );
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
try {
  await Promise.all(
    Array.from({ length: 4 }, async () => {
      // Four workers empty one queue. Nothing is awaited between taking a job and testing it, so
      // no job is drawn twice.
      for (let job = jobs.shift(); job; job = jobs.shift()) {
        await job.draw();
        console.log(`${job.path} ${((await stat(join(assets, job.path))).size / 1024).toFixed(1)} KB`);
      }
    }),
  );
} finally {
  await rm(work, { recursive: true });
}
