import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "vite";
import { expect, onTestFinished, test } from "vitest";
import { releaseSettings } from "./releaseSettings";
import { sourceMaps } from "./sourceMaps";

const EXAMPLE = ".env.release.example";

test("a release is refused until all is set, has its own keys then, and keeps its source maps to itself", async () => {
  const root = mkdtempSync(join(tmpdir(), "vennmoor-"));
  onTestFinished(() => rmSync(root, { recursive: true }));
  const settings = ["gameconstants.txt", "ad_configuration.json"];
  mkdirSync(join(root, "public"));
  cpSync(EXAMPLE, join(root, EXAMPLE));
  for (const file of settings) cpSync(join("public", file), join(root, "public", file));
  writeFileSync(join(root, "index.html"), '<script type="module" src="/game.js"></script>');
  writeFileSync(join(root, "game.js"), "console.log(import.meta.env.VITE_SAVE_SALT);");
  const release = () =>
    build({
      root,
      configFile: false,
      mode: "release",
      logLevel: "silent",
      plugins: [releaseSettings(), sourceMaps()],
    });
  const configure = (text: string) => writeFileSync(join(root, ".env.release"), text);

  const [needed, optional] = readFileSync(EXAMPLE, "utf8").split("# The rest");
  configure(needed!.replace("SUPPORT_EMAIL=", "SUPPORT_EMAIL=help@vennmoor.test"));
  await expect(release()).rejects.toThrow(/VITE_BASE_ENDPOINT\n(.*\n)*.*ANDROID_BUNDLE_NAME\n/);
  await expect(release()).rejects.not.toThrow(/SUPPORT_EMAIL/);

  const everything = needed! + optional!.replaceAll(/^# (?=[\w.]+=)/gm, "");
  configure(everything.replaceAll(/^([\w.]+)=$/gm, "$1=own-$1"));
  await release();
  const built = readdirSync(join(root, "dist/assets")).map((file) => `assets/${file}`);
  expect(built).toHaveLength(1);
  expect(readdirSync(join(root, "dist-maps/assets"))).toHaveLength(1);
  const [script, constants, ads] = [...built, ...settings].map((file) =>
    readFileSync(join(root, "dist", file), "utf8"),
  );
  expect(script).toContain("own-VITE_SAVE_SALT");
  expect(constants).toMatch(/^APP_ID=417\n(.*\n)*ADJUST_IOS_KEY=own-ADJUST_IOS_KEY\n/);
  expect(JSON.parse(ads!).applovin.iOS.MediationKey).toBe("own-applovin.iOS.MediationKey");
});
