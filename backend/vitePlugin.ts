import { resolve } from "node:path";
import { type Connect, type Plugin, resolveConfig, runnerImport } from "vite";

/** Mounts the backend beside the game's files, in development and behind the built game. */
export function localBackend(): Plugin {
  const dataDir = resolve(process.env.VENNMOOR_DATA ?? ".data");
  const mount = async (server: { middlewares: Connect.Server }) => {
    const { module } = await runnerImport<typeof import(".")>("./backend/index.ts");
    server.middlewares.use(module.createBackend({ dataDir }));
  };
  return {
    name: "local-backend",
    /** In development Vite serves the whole project. A list of what it must not replaces its own. */
    async config() {
      const { server } = await resolveConfig({ configFile: false }, "serve");
      return { server: { fs: { deny: [...server.fs.deny, "world.mdb*"] } } };
    },
    configureServer: mount,
    configurePreviewServer: mount,
  };
}
