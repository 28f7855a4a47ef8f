import type { HtmlTagDescriptor, Plugin, Rollup } from "vite";

/**
 * Names in the page what it will need, so that the browser need not find out step by step: the letters of the
 * loading screen, the build's settings, the game, and, for when that has started, the match.
 */
export function earlyFetches(): Plugin {
  return {
    name: "early-fetches",
    transformIndexHtml: {
      order: "post",
      handler(page, { bundle }) {
        if (!bundle) return;
        const files = Object.keys(bundle);
        const game = filesOf(bundle, "src/app/game.tsx");
        const match = filesOf(bundle, "src/match/MatchPage.tsx", "src/match/scene/table.ts").filter(
          (file) => !game.includes(file),
        );
        const tags = [
          ...files.filter((file) => file.endsWith(".woff2")).map((file) => hint("preload", file)),
          ...["gameconstants.txt", "environment.txt"].map((file) => hint("preload", file)),
          ...game.map((file) => hint(file.endsWith(".js") ? "modulepreload" : "preload", file)),
          keptForLater(match.map((file) => hint("prefetch", file))),
        ];
        return { html: letSplashComeFirst(page), tags };
      },
    },
  };
}

/** Browsers draw nothing while a style sheet of the head is on its way, but what stands before one in the body. */
function letSplashComeFirst(page: string): string {
  const sheets = page.match(/ *<link rel="stylesheet".*\n/g) ?? [];
  const head = sheets.reduce((rest, sheet) => rest.replace(sheet, ""), page);
  return head.replace('    <div id="app">', `${sheets.join("")}$&`);
}

const kinds: Record<string, string> = { js: "script", css: "style", woff2: "font", txt: "fetch" };

const hint = (rel: string, file: string): HtmlTagDescriptor => ({
  tag: "link",
  attrs: { rel, href: `/${file}`, as: kinds[file.split(".").at(-1)!], crossorigin: true },
  injectTo: "head",
});

/** The browser leaves alone what is in a template. The game takes it out. */
const keptForLater = (children: HtmlTagDescriptor[]): HtmlTagDescriptor => ({
  tag: "template",
  attrs: { id: "later" },
  children,
  injectTo: "head",
});

/** The chunks of these modules with all that they bring along, styles too. */
function filesOf(bundle: Rollup.OutputBundle, ...modules: string[]): string[] {
  const files = new Set<string>();
  const add = (file: string) => {
    const chunk = bundle[file];
    if (chunk?.type !== "chunk" || chunk.isEntry || files.has(file)) return;
    files.add(file);
    for (const style of chunk.viteMetadata?.importedCss ?? []) files.add(style);
    chunk.imports.forEach(add);
  };
  for (const chunk of Object.values(bundle)) {
    const module = chunk.type === "chunk" && chunk.facadeModuleId;
    if (module && modules.some((each) => module.endsWith(`/${each}`))) add(chunk.fileName);
  }
  return [...files];
}
