import type { Plugin } from "vite";

/** How the engine finds out whether there is WebGL: with a graphics context that it keeps for ever. */
const PROBE = "canvas.getContext('webgl') || canvas.getContext('experimental-webgl')";

/** Builds the match engine from those of its parts that the game uses. */
export function leanEngine(): Plugin {
  return {
    name: "lean-engine",
    apply: "build",
    enforce: "pre",
    config: () => ({
      // The engine's own switches.
      define: {
        "typeof CANVAS_RENDERER": "false",
        "typeof WEBGL_RENDERER": "true",
        "typeof WEBGL_DEBUG": "false",
        "typeof FEATURE_SOUND": "false",
      },
    }),
    resolveId(id) {
      if (id === "phaser") return this.resolve("/src/match/scene/engineParts.js");
      // The package offers only the whole.
      if (id.startsWith("phaser/")) return this.resolve(`/node_modules/${id}`);
    },
    transform: {
      filter: { id: /phaser\/src\/device\/Features\.js$/ },
      handler(code) {
        if (!code.includes(PROBE)) this.error("This version of the engine looks for WebGL in another way.");
        // Whoever has none learns it a moment later, when the engine starts.
        return { code: code.replace(PROBE, "true"), map: null };
      },
    },
  };
}
