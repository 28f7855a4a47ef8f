import preact from "@preact/preset-vite";
import { defineConfig } from "vite";
import { localBackend } from "./backend/vitePlugin.ts";
import { earlyFetches } from "./scripts/earlyFetches.ts";

export default defineConfig({
  plugins: [preact(), localBackend(), earlyFetches()],
  build: { target: "es2022", chunkSizeWarningLimit: 2000 },
});
