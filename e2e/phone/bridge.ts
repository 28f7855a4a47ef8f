import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { BrowserContext, Page } from "playwright-core";

// The bridge of an Android app, as the finished project has it: the scripts that run before the page are the real ones,
// and what can be called is read from the sources of the native side.

interface PluginMethod {
  name: string;
  rtype?: "promise" | "callback";
}

/** What the page sends across: for a plugin of Capacitor, or one of Cordova. */
type Message = { callbackId: string } & (
  | { type?: "message"; pluginId: string; methodName: string; options: Record<string, unknown> }
  | { type: "cordova"; service: string; action: string; actionArgs: unknown[] }
);

export interface NativeCall {
  options: Record<string, unknown>;
  /** For Cordova's plugins, which have no names for what they are given. */
  args: unknown[];
  /** Calls back. The return value of a method does so by itself, the first time. */
  tell(data: unknown): void;
  /** Calls all who listen to an event of this plugin. */
  fire(event: string, data: unknown): void;
}

/** By plugin and method, as in "App.getInfo". For what isn't there Capacitor answers with nothing, Cordova not at all. */
export type NativeSide = Record<string, (call: NativeCall) => unknown>;

/** Every plugin has these. */
const common: PluginMethod[] = [
  { name: "addListener" },
  { name: "removeListener" },
  ...["removeAllListeners", "checkPermissions", "requestPermissions"].map(
    (name) => ({ name, rtype: "promise" }) as const,
  ),
];

export class Bridge {
  private readonly assets: string;
  private readonly plugins = new Map<string, PluginMethod[]>();
  private readonly cordovaSources: string;
  private readonly listeners = new Map<string, ((data: unknown) => void)[]>();
  /** Calls to what no phone has. */
  readonly unknown = new Set<string>();

  constructor(project: string) {
    this.assets = join(project, "app/src/main/assets");
    const packages = JSON.parse(this.read("capacitor.plugins.json")) as { pkg: string }[];
    const native = packages.map(({ pkg }) => sourcesOf(join(findPackage(pkg), "android/src/main")));
    for (const source of [
      sourcesOf(join(findPackage("@capacitor/android"), "capacitor/src/main")),
      ...native,
    ].flat()) {
      this.learn(source);
    }
    this.cordovaSources = sourcesOf(join(project, "capacitor-cordova-android-plugins/src/main")).join("\n");
  }

  private learn(source: string): void {
    const [, options, className] =
      /@CapacitorPlugin\b(?:\s*\(([\s\S]*?)\)\s)?[\s\S]*?class (\w+)/.exec(source) ?? [];
    if (!className) return;
    const name = /\bname\s*=\s*"(\w+)"/.exec(options ?? "")?.[1] ?? className;
    const methods = source.matchAll(/@PluginMethod\s*(?:\(([^)]*)\))?[\s\S]*?(?:void|fun)\s+(\w+)/g);
    const own = [...methods].map(([, returns = "", method]): PluginMethod => {
      if (returns.includes("NONE")) return { name: method! };
      return { name: method!, rtype: returns.includes("CALLBACK") ? "callback" : "promise" };
    });
    this.plugins.set(name, [...common, ...own]);
  }

  private read(file: string): string {
    return readFileSync(join(this.assets, file), "utf8");
  }

  /** Opens the app on a phone whose native side answers like `side`. */
  async open(context: BrowserContext, side: NativeSide): Promise<Page> {
    await context.route("https://localhost/**", (route) => {
      const { pathname } = new URL(route.request().url());
      const file = join(this.assets, "public", pathname === "/" ? "index.html" : pathname);
      return existsSync(file) ? route.fulfill({ path: file }) : route.fulfill({ status: 404 });
    });
    const page = await context.newPage();
    await page.exposeFunction("callNativeSide", (message: string) =>
      this.pass(page, side, JSON.parse(message)),
    );
    await page.addInitScript({ content: this.script() });
    await page.goto("https://localhost/");
    return page;
  }

  private async pass(page: Page, side: NativeSide, message: Message): Promise<void> {
    const isCordova = message.type === "cordova";
    const [plugin, method] = isCordova
      ? [message.service, message.action]
      : [message.pluginId, message.methodName];
    const isKnown = isCordova
      ? this.cordovaSources.includes(`"${method}"`)
      : this.plugins.get(plugin)?.some(({ name }) => name === method);
    if (!isKnown) this.unknown.add(`${plugin}.${method}`);

    const answer = (how: object) => {
      // The page may be gone by now.
      page.evaluate(deliver, { ...message, save: true, ...how }).catch(() => {});
    };
    const tell = (data: unknown) => answer({ success: true, data });
    const options = isCordova ? {} : message.options;
    const listeners = (event: unknown) => this.listeners.get(`${plugin}.${event}`) ?? [];
    if (method === "addListener") {
      this.listeners.set(`${plugin}.${options.eventName}`, [...listeners(options.eventName), tell]);
      return;
    }
    const run = side[`${plugin}.${method}`];
    if (isCordova && !run) return;
    const args = isCordova ? message.actionArgs : [];
    const fire = (event: string, data: unknown) => {
      for (const listener of listeners(event)) listener(data);
    };
    try {
      tell(await run?.({ options, args, tell, fire }));
    } catch (error) {
      answer({ success: false, error: { message: String(error) } });
    }
  }

  /** In the order in which the app runs them. */
  private script(): string {
    const headers = [...this.plugins].map(([name, methods]) => ({ name, methods }));
    const plugins = readdirSync(join(this.assets, "public/plugins"), { recursive: true, encoding: "utf8" });
    return [
      "window.androidBridge = { postMessage: (message) => void window.callNativeSide(message) };",
      "window.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} };",
      "window.WEBVIEW_SERVER_URL = 'https://localhost';",
      readFileSync(
        join(findPackage("@capacitor/android"), "capacitor/src/main/assets/native-bridge.js"),
        "utf8",
      ),
      `window.Capacitor.PluginHeaders = ${JSON.stringify(headers)};`,
      this.read("public/cordova.js"),
      this.read("public/cordova_plugins.js"),
      ...plugins
        .filter((file) => file.endsWith(".js"))
        .map((file) => this.read(join("public/plugins", file))),
    ].join("\n;\n");
  }
}

/** Runs in the page. */
function deliver(answer: { type?: string; callbackId: string; success?: boolean; data?: unknown }): void {
  const { cordova, androidBridge } = window as unknown as {
    cordova: {
      callbackFromNative(
        id: string,
        isSuccess: boolean,
        status: number,
        args: unknown[],
        keep: boolean,
      ): void;
    };
    androidBridge: { onmessage(event: { data: string }): void };
  };
  if (answer.type === "cordova") {
    cordova.callbackFromNative(answer.callbackId, answer.success === true, 1, [answer.data], true);
  } else androidBridge.onmessage({ data: JSON.stringify(answer) });
}

const findPackage = (name: string): string =>
  ["phone/node_modules", "node_modules"]
    .map((folder) => join(folder, name))
    .find((path) => existsSync(path))!;

function sourcesOf(folder: string): string[] {
  const files = readdirSync(folder, { recursive: true, encoding: "utf8" });
  return files
    .filter((file) => /\.(java|kt)$/.test(file))
    .map((file) => readFileSync(join(folder, file), "utf8"));
}
