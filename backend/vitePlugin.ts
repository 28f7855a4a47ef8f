import { type Connect, type Plugin, runnerImport } from "vite";

/** Mounts the backend beside the game's files, in development and behind the built game. */
export function localBackend(): Plugin {
  const mount = async (server: { middlewares: Connect.Server }) => {
    const { module } = await runnerImport<typeof import(".")>("./backend/index.ts");
    server.middlewares.use(module.createBackend({ dataDir: process.env.VENNMOOR_DATA ?? ".data" }));
  };
  return { name: "local-backend", configureServer: mount, configurePreviewServer: mount };
}
