import { idle } from "./idle";
import { runtime } from "./runtime";

/** A sound that comes later than this after what it belongs to only confuses. */
const LATEST_MS = 400;

/** With these a browser takes the page for touched, and lets it sound. */
const TOUCHES = ["mousedown", "touchend", "keydown"];

const sounds = new Map<string, Promise<AudioBuffer>>();
let output: AudioContext | undefined;
let listening = false;
let announceOutput: () => void;
const outputStarted = new Promise<void>((resolve) => {
  announceOutput = resolve;
});

function wake(): void {
  output ??= new AudioContext({ latencyHint: "interactive" });
  output.resume().then(announceOutput, () => {});
}

function listenForTouch(): void {
  if (listening) return;
  listening = true;
  for (const touch of TOUCHES) addEventListener(touch, wake, { capture: true, passive: true });
  if (navigator.userActivation?.hasBeenActive) wake();
}

function load(path: string): Promise<AudioBuffer> {
  let sound = sounds.get(path);
  if (!sound) {
    sound = fetchSound(path);
    sounds.set(path, sound);
    sound.catch(() => sounds.delete(path));
  }
  return sound;
}

async function fetchSound(path: string): Promise<AudioBuffer> {
  const answer = await runtime.fetch(path);
  if (!answer.ok) throw new Error(`${path}: ${answer.status}`);
  // Decodes before the page is touched too, when there is no output yet.
  return new OfflineAudioContext(1, 1, 44_100).decodeAudioData(await answer.arrayBuffer());
}

/** Some browsers are built without it, and in some it is switched off. */
const isSilent = () => !globalThis.AudioContext;

/** The sound engine of browsers: each file is fetched and decoded once, and then starts without delay. */
export const webAudio = {
  async play(path: string, volume: number): Promise<void> {
    if (isSilent()) return;
    const asked = runtime.monotonic();
    listenForTouch();
    const [sound] = await Promise.all([load(path), outputStarted]);
    if (output?.state !== "running" || runtime.monotonic() - asked > LATEST_MS) return;
    const source = new AudioBufferSourceNode(output, { buffer: sound });
    source.connect(new GainNode(output, { gain: volume })).connect(output.destination);
    source.start();
  },
  /** One after the other, whenever the page has nothing better to do. */
  async loadWhenIdle(paths: string[]): Promise<void> {
    if (isSilent()) return;
    listenForTouch();
    for (const path of paths) {
      await idle();
      await load(path).catch(() => {});
    }
  },
};
