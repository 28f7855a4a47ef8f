/*
 * Configures Vite with Preact support and the project's own plugins, whose factories are called as
 * this config loads.
 */
import preact from "@preact/preset-vite";
import { defineConfig } from "vite";
import { localBackend } from "./backend/vitePlugin.ts";
import { buildDate } from "./scripts/buildDate.ts";
import { earlyFetches } from "./scripts/earlyFetches.ts";
import { lastingFiles } from "./scripts/lastingFiles.ts";
import { leanEngine } from "./scripts/leanEngine.ts";
import { licences } from "./scripts/licences.ts";
import { releaseSettings } from "./scripts/releaseSettings.ts";
import { sourceMaps } from "./scripts/sourceMaps.ts";

/**
 * Among plugins with equal `enforce`, Vite goes by the order of this array, so moving one can
 * change what later ones receive. The chunk limit, in kB, only decides when the build warns.
 */
export default defineConfig({
  plugins: [
    preact(),
    localBackend(),
    earlyFetches(),
    lastingFiles(),
    buildDate(),
    leanEngine(),
    licences(),
    releaseSettings(),
    sourceMaps(),
  ],
  build: { chunkSizeWarningLimit: 2000 },
});
