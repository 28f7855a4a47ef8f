import {
  appendFileSync,
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { Project } from "@capacitor/assets/dist/project.js";
import { run as generate } from "@capacitor/assets/dist/tasks/generate.js";
import { MobileProject } from "@trapezedev/project";
import { root, run } from "../scripts/prepare.mjs";
import { changeAndroid, NOTIFICATION_ICON } from "./android.mjs";
import { app, capacitor, folder, platform } from "./capacitor.mjs";
import { changeIos } from "./ios.mjs";

// Else the tools tell of every line that they write.
process.env.VERBOSE = "false";

const SKY = "#2b79bb";

/** Where the tools look for them. */
const projects = { android: { path: "android" }, ios: { path: "ios/App" } };

const platforms = {
  android: { change: changeAndroid, firebaseFile: "google-services.json", options: [] },
  ios: {
    change: changeIos,
    firebaseFile: "GoogleService-Info.plist",
    // As Swift packages the kits for ads and attribution come without what they wrap.
    options: ["--packagemanager", "CocoaPods"],
  },
};

/** Builds the game for players, and around it the project that Android Studio or Xcode opens. */
export async function makeProject() {
  const { change, firebaseFile, options } = platforms[platform];
  const web = join(app, "web");
  run("npx", ["vite", "build", "--mode", "release", "--logLevel", "warn", "--outDir", web, "--emptyOutDir"]);
  addLicences(web);
  const game = readGame(web);
  const shell = describeShell(game);
  const firebase = join(folder, firebaseFile);
  if (!existsSync(firebase) || !readFileSync(firebase, "utf8").includes(shell.appId)) {
    console.error(
      `${firebase} is missing, or isn't that of ${shell.appId}. Without it the app ends as soon as it starts.\n` +
        "Firebase gives it to you: console.firebase.google.com, your project, Project settings, Your apps.",
    );
    process.exit(1);
  }
  rmSync(join(app, platform), { recursive: true, force: true });
  writeFileSync(join(app, "package.json"), "{}");
  writeFileSync(join(app, "capacitor.config.json"), JSON.stringify(shell));
  capacitor(["add", platform, ...options]);

  // The stores want a higher number each time.
  const build = Math.floor(Date.now() / 60_000);
  const project = new MobileProject(app, projects);
  await project.load();
  await change(project[platform], { ...game, build, firebase });
  await project.commit();
  // Only now the Podfile says all that is to be installed.
  if (platform === "ios") capacitor(["update", "ios"]);
  await drawIcons();
  console.log(`\nThe project is in ${join(app, platform)}\nnpm run phone open ${platform} opens it.\n`);
}

const dependenciesOf = (of) => Object.keys(JSON.parse(readFileSync(join(of, "package.json"))).dependencies);

/** Vite knows those of the page alone, and not those of the app around it. */
function addLicences(web) {
  for (const name of dependenciesOf(join(root, "phone"))) {
    const kit = join(root, "phone/node_modules", name);
    const { version, license } = JSON.parse(readFileSync(join(kit, "package.json"), "utf8"));
    const text = `\n## ${name} - ${version} (${license})\n\n${readLicence(kit)}\n`;
    appendFileSync(join(web, "licences.md"), text);
  }
}

/** A file of its own, or a chapter of what the kit says about itself. */
function readLicence(kit) {
  const file = readdirSync(kit).find((name) => /^licen[cs]e/i.test(name));
  if (file) return readFileSync(join(kit, file), "utf8").trim();
  const [, chapter] = readFileSync(join(kit, "README.md"), "utf8").split(/^## Licen[cs]e$/im);
  return chapter.split(/^## /m, 1)[0].trim();
}

/** What the game itself reads at its start. */
function readGame(web) {
  const read = (file) => readFileSync(join(web, file), "utf8");
  const settings = (file) =>
    Object.fromEntries([...read(file).matchAll(/^(\w+)=(.*)$/gm)].map((m) => m.slice(1)));
  return {
    constants: settings("gameconstants.txt"),
    version: settings("environment.txt").VERSION,
    ads: JSON.parse(read("ad_configuration.json")),
  };
}

function describeShell({ constants }) {
  const plugins = [...dependenciesOf(root), ...dependenciesOf(join(root, "phone"))];
  return {
    appId: constants[`${platform.toUpperCase()}_BUNDLE_NAME`],
    appName: constants.APP_DISPLAY_NAME,
    webDir: "web",
    backgroundColor: SKY,
    // Its kit fails where it has no id.
    includePlugins: plugins.filter((name) => constants.FACEBOOK_APP_ID || !name.includes("facebook")),
    android: { minWebViewVersion: 111 },
    server: { androidScheme: "https", ...(platform === "android" && { errorPath: "update.html" }) },
    plugins: {
      LocalNotifications: { smallIcon: NOTIFICATION_ICON },
      PushNotifications: { presentationOptions: ["badge", "sound", "alert"] },
      StatusBar: { style: "DEFAULT", overlaysWebView: true },
      SystemBars: { hidden: true },
      NativeAudio: { hls: false },
    },
  };
}

/** One picture serves all icons, the other all splash screens. */
async function drawIcons() {
  const pictures = join(app, "pictures");
  mkdirSync(pictures, { recursive: true });
  for (const name of ["icon-only", "icon-foreground", "icon-background"]) {
    cpSync(join(root, "phone/pictures/icon.png"), join(pictures, `${name}.png`));
  }
  cpSync(join(root, "phone/pictures/logo.png"), join(pictures, "logo.png"));
  const project = new Project(app, projects, "pictures");
  await project.load();
  const args = {
    [platform]: true,
    silent: true,
    logoSplashScale: 0.7,
    splashBackgroundColor: SKY,
    splashBackgroundColorDark: SKY,
  };
  const drawn = await generate({ project, args });
  if (drawn.length === 0) throw new Error("No icon was drawn");
}
