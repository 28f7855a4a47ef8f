import type { Plugin } from "vite";
import { createBackend } from ".";

/** Mounts the backend beside the game's files, in development and behind the built game. */
export function localBackend(): Plugin {
  const mount = (server: { middlewares: { use(handler: ReturnType<typeof createBackend>): unknown } }) => {
    server.middlewares.use(createBackend({ dataDir: process.env.VENNMOOR_DATA ?? ".data" }));
  };
  return { name: "local-backend", configureServer: mount, configurePreviewServer: mount };
}
