import { resolve } from "node:path";
import {
  type Connect,
  defaultAllowedOrigins,
  loadEnv,
  type Plugin,
  type ResolvedConfig,
  resolveConfig,
  runnerImport,
} from "vite";

/** Mounts the backend beside the game's files, in development and behind the built game. */
export function localBackend(): Plugin {
  const dataDir = resolve(process.env.VENNMOOR_DATA ?? ".data");
  const mount = async (server: { middlewares: Connect.Server; config: ResolvedConfig }) => {
    // What the game was built with, its backend knows too.
    Object.assign(process.env, loadEnv(server.config.mode, server.config.root, "VITE_"));
    const { module } = await runnerImport<typeof import(".")>("./backend/index.ts");
    server.middlewares.use(module.createBackend({ dataDir }));
  };
  return {
    name: "local-backend",
    async config() {
      const { server } = await resolveConfig({ configFile: false }, "serve");
      return {
        server: {
          // In development Vite serves the whole project. A list of what it must not replaces its own.
          fs: { deny: [...server.fs.deny, "world.mdb*"] },
          // The apps' pages: that of Android has an origin that Vite allows by itself, an iPhone's hasn't.
          cors: { origin: [defaultAllowedOrigins, "capacitor://localhost"] },
        },
      };
    },
    configureServer: mount,
    configurePreviewServer: mount,
  };
}
