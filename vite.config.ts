import preact from "@preact/preset-vite";
import { defineConfig } from "vite";
import { localBackend } from "./backend/vitePlugin.ts";

export default defineConfig({
  plugins: [preact(), localBackend()],
  build: { target: "es2022", chunkSizeWarningLimit: 2000 },
});
