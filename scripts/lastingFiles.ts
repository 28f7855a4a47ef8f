import type { Plugin } from "vite";

/** Files with a fingerprint in their names never change: browsers need not ask for them again, nor compile them anew. */
export function lastingFiles(): Plugin {
  return {
    name: "lasting-files",
    configurePreviewServer({ middlewares }) {
      middlewares.use((request, response, next) => {
        if (/^\/assets\/[^/]+-[\w-]{8}\.\w+$/.test(request.url ?? "")) {
          response.setHeader("Cache-Control", "public, max-age=31536000, immutable");
        }
        next();
      });
    },
  };
}
