import { existsSync, readdirSync, readFileSync } from "node:fs";
import { dirname, join, parse } from "node:path";
import type { BrowserContext, Page } from "playwright-core";

// The bridge between the page and the phone, as the finished projects have it: the scripts that run before the page are
// the real ones, and what can be called is read from the sources of the native side.

interface Method {
  name: string;
  /** How it answers, if at all. */
  rtype?: "promise" | "callback";
}

interface Platform {
  /** Where the project has the game, and the list of Cordova's plugins. */
  game: string;
  config: string;
  /** Where packages have the sources of their native side. */
  core: string;
  plugin: string;
  cordovaPlugins: string;
  bridge: string;
  /** The web view's way to the other side. */
  port: string;
  readPlugin(source: string): { name?: string; methods: Method[] };
  /** How the sources of a Cordova plugin know one of its actions. */
  knowsAction(sources: string, action: string): boolean;
}

const methodsOf = (matches: Iterable<RegExpMatchArray>, name: number, returns: number): Method[] =>
  [...matches].map((match) => {
    const kind = match[returns]?.toLowerCase() ?? "promise";
    if (kind.includes("none")) return { name: match[name]! };
    return { name: match[name]!, rtype: kind.includes("callback") ? "callback" : "promise" };
  });

const platforms = {
  android: {
    game: "android/app/src/main/assets/public",
    config: "android/app/src/main/res/xml/config.xml",
    core: "@capacitor/android/capacitor/src/main",
    plugin: "android/src/main",
    cordovaPlugins: "android/capacitor-cordova-android-plugins/src/main",
    bridge: "@capacitor/android/capacitor/src/main/assets/native-bridge.js",
    port: "window.androidBridge = { postMessage: window.callNativeSide };",
    readPlugin(source) {
      const [, options, className] =
        /@CapacitorPlugin\b(?:\s*\(([\s\S]*?)\)\s)?[\s\S]*?class (\w+)/.exec(source) ?? [];
      const methods = source.matchAll(/@PluginMethod\s*(?:\(([^)]*)\))?[\s\S]*?(?:void|fun)\s+(\w+)/g);
      return {
        name: /\bname\s*=\s*"(\w+)"/.exec(options ?? "")?.[1] ?? className,
        methods: methodsOf(methods, 2, 1),
      };
    },
    knowsAction: (sources, action) => sources.includes(`"${action}"`),
  },
  ios: {
    game: "ios/App/App/public",
    config: "ios/App/App/config.xml",
    core: "@capacitor/ios/Capacitor",
    plugin: "ios",
    cordovaPlugins: "ios/capacitor-cordova-ios-plugins",
    bridge: "@capacitor/ios/Capacitor/Capacitor/assets/native-bridge.js",
    port: `window.webkit = { messageHandlers: { bridge: {
      postMessage: (message) => window.callNativeSide(JSON.stringify(message)),
    } } };`,
    readPlugin(source) {
      const method =
        /(?:CAPPluginMethod\(name: "|CAP_PLUGIN_METHOD\(|\.init\(#selector\()(\w+)"?\)?(?:,\s*(?:returnType: )?CAPPluginReturn(\w+))?/g;
      return {
        name: /(?:jsName = |CAP_PLUGIN\(\w+, )"(\w+)"/.exec(source)?.[1],
        methods: methodsOf(source.matchAll(method), 1, 2),
      };
    },
    knowsAction: (sources, action) => new RegExp(`[(\\s)]${action}\\s*:`).test(sources),
  },
} satisfies Record<string, Platform>;

/** What the page sends across, to a plugin of Capacitor or one of Cordova. */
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

/** Every plugin of Capacitor has these. */
const common: Method[] = [
  { name: "addListener" },
  { name: "removeListener" },
  { name: "removeAllListeners", rtype: "promise" },
  { name: "checkPermissions", rtype: "promise" },
  { name: "requestPermissions", rtype: "promise" },
];

export class Bridge {
  private readonly platform: Platform;
  private readonly game: string;
  private readonly plugins = new Map<string, Method[]>();
  private readonly cordovaSources: Map<string, string>;
  private readonly listeners = new Map<string, ((data: unknown) => void)[]>();
  /** Calls to what no phone has. */
  readonly unknown = new Set<string>();

  /** `folder` is where `npm run phone` was told to work. */
  constructor(platform: keyof typeof platforms, folder: string) {
    this.platform = platforms[platform];
    const app = join(folder, "app", platform);
    this.game = join(app, this.platform.game);
    const { includePlugins } = JSON.parse(readFileSync(join(app, "capacitor.config.json"), "utf8"));
    const plugins = (includePlugins as string[]).map((name) => join(findFile(name), this.platform.plugin));
    for (const source of [findFile(this.platform.core), ...plugins].flatMap(sourcesOf)) {
      const { name, methods } = this.platform.readPlugin(source);
      if (name) this.plugins.set(name, [...common, ...methods]);
    }
    const config = readFileSync(join(app, this.platform.config), "utf8");
    this.cordovaSources = readCordovaSources(config, join(app, this.platform.cordovaPlugins));
  }

  /** Opens the app on a phone whose native side answers like `side`. */
  async open(context: BrowserContext, side: NativeSide): Promise<Page> {
    await context.route("https://localhost/**", (route) => {
      const { pathname } = new URL(route.request().url());
      const file = join(this.game, pathname === "/" ? "index.html" : pathname);
      return existsSync(file) ? route.fulfill({ path: file }) : route.fulfill({ status: 404 });
    });
    const page = await context.newPage();
    await page.exposeFunction("callNativeSide", (message: string) => {
      // The page waits for an answer, not for this.
      this.pass(page, side, JSON.parse(message));
    });
    await page.exposeFunction("tellOfMissing", (call: string) => void this.unknown.add(call));
    await page.addInitScript({ content: this.script() });
    await page.addInitScript(watchPlugins);
    await page.goto("https://localhost/");
    return page;
  }

  /** Something happens on the phone, as in "App.backButton". */
  fire(event: string, data: unknown): void {
    for (const listener of this.listeners.get(event) ?? []) listener(data);
  }

  private async pass(page: Page, side: NativeSide, message: Message): Promise<void> {
    const isCordova = message.type === "cordova";
    const [plugin, method] = isCordova
      ? [message.service, message.action]
      : [message.pluginId, message.methodName];
    const isKnown = isCordova
      ? this.platform.knowsAction(this.cordovaSources.get(plugin) ?? "", method)
      : this.plugins.get(plugin)?.some(({ name }) => name === method);
    if (!isKnown) this.unknown.add(`${plugin}.${method}`);

    const answer = (how: object) => {
      // The page may be gone by now.
      page.evaluate(deliver, { ...message, save: true, ...how }).catch(() => {});
    };
    const tell = (data: unknown) => answer({ success: true, data });
    const options = isCordova ? {} : message.options;
    if (method === "addListener") {
      const event = `${plugin}.${options.eventName}`;
      this.listeners.set(event, [...(this.listeners.get(event) ?? []), tell]);
      return;
    }
    const run = side[`${plugin}.${method}`];
    if (isCordova && !run) return;
    const args = isCordova ? message.actionArgs : [];
    const fire = (event: string, data: unknown) => this.fire(`${plugin}.${event}`, data);
    try {
      tell(await run?.({ options, args, tell, fire }));
    } catch (error) {
      answer({ success: false, error: { message: String(error) } });
    }
  }

  /** In the order in which the app runs them. */
  private script(): string {
    const headers = [...this.plugins].map(([name, methods]) => ({ name, methods }));
    const read = (file: string) => readFileSync(join(this.game, file), "utf8");
    const plugins = readdirSync(join(this.game, "plugins"), { recursive: true, encoding: "utf8" });
    return [
      this.platform.port,
      "window.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} };",
      "window.WEBVIEW_SERVER_URL = 'https://localhost';",
      readFileSync(findFile(this.platform.bridge), "utf8"),
      `window.Capacitor.PluginHeaders = ${JSON.stringify(headers)};`,
      read("cordova.js"),
      read("cordova_plugins.js"),
      ...plugins.filter((file) => file.endsWith(".js")).map((file) => read(join("plugins", file))),
    ].join("\n;\n");
  }
}

type Plugin = Record<string | symbol, unknown>;

/** Runs in the page. What its phone lacks, a plugin of Capacitor refuses there already, and the game goes on without. */
function watchPlugins(): void {
  const { Capacitor, tellOfMissing } = window as unknown as {
    Capacitor: object;
    tellOfMissing(call: string): void;
  };
  const watch = (name: string, plugin: Plugin) =>
    new Proxy(plugin, {
      get(_, method) {
        const run = plugin[method];
        if (typeof run !== "function") return run;
        return (...given: unknown[]) => {
          const answer = run(...given);
          if (!(answer instanceof Promise)) return answer;
          const watched = answer.catch((error) => {
            if (error?.code === "UNIMPLEMENTED") tellOfMissing(`${name}.${String(method)}`);
            throw error;
          });
          return Object.assign(watched, answer);
        };
      },
    });
  let register: (name: string, ...rest: unknown[]) => Plugin;
  Object.defineProperty(Capacitor, "registerPlugin", {
    get: () => register,
    set(real: typeof register) {
      register = (name, ...rest) => watch(name, real(name, ...rest));
    },
  });
}

/** Runs in the page. */
function deliver(answer: { type?: string; callbackId: string; success?: boolean; data?: unknown }): void {
  const { cordova, Capacitor } = window as unknown as {
    cordova: {
      callbackFromNative(
        id: string,
        isSuccess: boolean,
        status: number,
        args: unknown[],
        stays: boolean,
      ): void;
    };
    Capacitor: { fromNative(answer: object): void };
  };
  const { type, callbackId, success, data } = answer;
  if (type === "cordova") cordova.callbackFromNative(callbackId, success === true, 1, [data], true);
  else Capacitor.fromNative(answer);
}

/** Of a package, wherever it is installed. */
const findFile = (path: string): string =>
  ["phone/node_modules", "node_modules"]
    .map((folder) => join(folder, path))
    .find((found) => existsSync(found)) ?? path;

/** By the name under which the page knows each plugin: what lies beside its main class. */
function readCordovaSources(config: string, folder: string): Map<string, string> {
  const files = readdirSync(folder, { recursive: true, encoding: "utf8" });
  const plugins = config.matchAll(
    /<feature name="(\w+)">\s*<param name="\w+-package" value="(?:\w+\.)*(\w+)"/g,
  );
  return new Map(
    [...plugins].map(([, name, mainClass]) => {
      const main = files.find((file) => parse(file).name === mainClass)!;
      return [name!, sourcesOf(join(folder, dirname(main))).join("\n")];
    }),
  );
}

function sourcesOf(folder: string): string[] {
  if (!existsSync(folder)) return [];
  const files = readdirSync(folder, { recursive: true, encoding: "utf8" });
  return files
    .filter((file) => /\.(java|kt|swift|m)$/.test(file))
    .map((file) => readFileSync(join(folder, file), "utf8"));
}
