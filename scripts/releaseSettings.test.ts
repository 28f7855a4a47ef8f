/*
 * Builds a tiny project in release mode over and over, each time with another .env.release, and
 * looks at the error or at the files that come out. Settings that are missing, malformed, known or
 * without their companion come first, and all of these must be refused. Two builds that succeed
 * follow: one with only the needed settings, one with the optional ones too. The project lies in a
 * temporary folder, with copies of the example and of the two files that the plugin rewrites.
 */
import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "vite";
import { expect, onTestFinished, test } from "vitest";
import { buildSettings } from "../src/core/settings/buildSettings";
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
  // Prints the salt only so that the built script can show that the setting has reached it.
  writeFileSync(join(root, "game.js"), "console.log(import.meta.env.VITE_SAVE_SALT);");
  // Without a config file only the two plugins named here take part. Each call reads .env.release
  // again, so configure has to come before it.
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
  // One setting is filled in and the others stay empty: the error must list those, one to a line,
  // and leave this one out.
  configure(needed!.replace("SUPPORT_EMAIL=", "SUPPORT_EMAIL=help@vennmoor.test"));
  await expect(release()).rejects.toThrow(/VITE_BASE_ENDPOINT\n(.*\n)*.*ANDROID_BUNDLE_NAME\n/);
  await expect(release()).rejects.not.toThrow(/SUPPORT_EMAIL/);

  const secrets = {
    VITE_SOCIAL_SIGNING_CONSTANT: "0123456789abcdef0123456789abcdef",
    VITE_SAVE_PASS_PHRASE: "00112233445566778899aabbccddeeff",
    VITE_SAVE_SALT: "own-salt-1234",
  };
  // Fills each line that ends at its "=", with the value from own first, then from secrets, then
  // one made of the name: SUPPORT_EMAIL= becomes SUPPORT_EMAIL=own-SUPPORT_EMAIL.
  const fill = (text: string, own: Record<string, string> = {}) =>
    text.replaceAll(
      /^([\w.]+)=$/gm,
      (_, name) => `${name}=${{ ...secrets, ...own }[name as string] ?? `own-${name}`}`,
    );
  // In the file the first two have the full 32 characters, but reading it cuts them at # or $ and
  // leaves 20 digits. The next two are the local game's own. The last is only a space, which
  // counts as not set.
  for (const [name, value] of [
    ["VITE_SAVE_PASS_PHRASE", "00112233445566778899#abbccddeeff"],
    ["VITE_SAVE_PASS_PHRASE", "00112233445566778899$abbccddeeff"],
    ["VITE_SAVE_PASS_PHRASE", buildSettings.savePassPhrase],
    ["VITE_SAVE_SALT", buildSettings.saveSalt],
    ["SUPPORT_EMAIL", '" "'],
  ] as const) {
    configure(fill(needed!, { [name]: value }));
    await expect(release(), value).rejects.toThrow(`\n  ${name}`);
  }
  // Half of a pair makes the error name the other half. The misspelt path passes that check and
  // fails later, when no such place is found in the document.
  for (const [given, other] of [
    ["FACEBOOK_APP_ID", "FB_CLIENT_TOKEN"],
    ["FB_CLIENT_TOKEN", "FACEBOOK_APP_ID"],
    ["applovin.iOS.MediationKey", "iOS.Configuration.AdMob.AppId"],
    ["aplovin.iOS.MediationKey", "ad_configuration.json has no aplovin.iOS.MediationKey"],
  ]) {
    configure(`${fill(needed!)}\n${given}=own`);
    await expect(release(), given).rejects.toThrow(other);
  }
  const readAds = () => JSON.parse(readFileSync(join(root, "dist/ad_configuration.json"), "utf8"));
  configure(fill(needed!));
  await release();
  expect(readAds().applovin.Android.MediationKey).toBe("");

  // The split took "# The rest" away, so a # is put back to keep what is left of that line a
  // comment. Then "# NAME=" becomes "NAME=", ready to be filled.
  configure(fill(`${needed}#${optional}`.replaceAll(/^# (?=[\w.]+=)/gm, "")));
  await release();
  const built = readdirSync(join(root, "dist/assets")).map((file) => `assets/${file}`);
  // The script alone: a source map beside it would make two.
  expect(built).toHaveLength(1);
  expect(readdirSync(join(root, "dist-maps/assets"))).toHaveLength(1);
  const [script, constants] = [...built, ...settings].map((file) =>
    readFileSync(join(root, "dist", file), "utf8"),
  );
  expect(script).toContain(secrets.VITE_SAVE_SALT);
  expect(constants).toMatch(
    /^APP_ID=417\n(.*\n)*ADJUST_IOS_KEY=own-ADJUST_IOS_KEY\n(.*\n)*IS_RELEASE_BUILD=true\n/,
  );
  expect(readAds().applovin.iOS.MediationKey).toBe("own-applovin.iOS.MediationKey");
});
