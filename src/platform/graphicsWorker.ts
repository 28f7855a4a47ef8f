/**
 * Makes a WebGL context away from the page, gives it up at once, and posts its message even when
 * there was none to be had.
 */
const context = new OffscreenCanvas(1, 1).getContext("webgl2");
context?.getExtension("WEBGL_lose_context")?.loseContext();
postMessage("awake");

export {};
