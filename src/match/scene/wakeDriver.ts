// Runs in a worker. The first graphics context takes the driver long, and whoever asks for it stands still meanwhile.
// Those that follow are there at once.

const context = new OffscreenCanvas(1, 1).getContext("webgl");
context?.getExtension("WEBGL_lose_context")?.loseContext();
postMessage("awake");

export {};
