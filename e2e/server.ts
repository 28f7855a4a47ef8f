import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Plugin, preview } from "vite";
import type { TestProject } from "vitest/node";
import { findBrowser } from "../scripts/browser";

declare module "vitest" {
  interface ProvidedContext {
    gameAddress: string;
    browserPath: string;
  }
}

/** Serves the built game with a backend that knows nobody yet. */
export async function serveGame(...plugins: Plugin[]) {
  const dataFolder = mkdtempSync(join(tmpdir(), "vennmoor-"));
  process.env.VENNMOOR_DATA = dataFolder;
  const server = await preview({ plugins, preview: { port: 0, host: "127.0.0.1" }, logLevel: "error" });
  return {
    address: server.resolvedUrls!.local[0]!,
    async close() {
      await server.close();
      rmSync(dataFolder, { recursive: true, force: true });
    },
  };
}

/** Once there is a browser for all tests to play it in. */
export default async function serve(project: TestProject) {
  project.provide("browserPath", findBrowser());
  const { address, close } = await serveGame();
  project.provide("gameAddress", address);
  return close;
}
