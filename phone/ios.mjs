import { copyFileSync, mkdirSync, writeFileSync } from "node:fs";
import { basename, join } from "node:path";
import { tsImport } from "tsx/esm/api";
import { root } from "../scripts/prepare.mjs";
import { app, changeTemplate } from "./capacitor.mjs";

const OLDEST_IOS = "16.4";

/** Google's and AppLovin's: those whose ads are built in. */
const adNetworks = ["cstr6suwn9.skadnetwork", "ludvb6z3bs.skadnetwork"];

/** Everything in which the iOS project differs from Capacitor's template. */
export async function changeIos(project, { version, build, constants, ads, firebase }) {
  for (const configuration of ["Debug", "Release"]) {
    await project.setVersion("App", configuration, version);
    await project.setBuild("App", configuration, build);
    project.setBuildProperty("App", configuration, "IPHONEOS_DEPLOYMENT_TARGET", OLDEST_IOS);
    await project.addEntitlements("App", configuration, {
      // Xcode itself changes it for the store.
      "aps-environment": "development",
      "com.apple.developer.applesignin": ["Default"],
    });
  }
  const trackingTexts = await readTrackingTexts();
  await project.updateInfoPlist("App", "Release", {
    NSUserTrackingUsageDescription: trackingTexts.en,
    GADApplicationIdentifier: ads.iOS.Configuration.AdMob.AppId,
    SKAdNetworkItems: adNetworks.map((id) => ({ SKAdNetworkIdentifier: id })),
    // Nothing is collected before the player has chosen.
    GADDelayAppMeasurementInit: true,
    FIREBASE_ANALYTICS_COLLECTION_ENABLED: false,
    FirebaseMessagingAutoInitEnabled: false,
    ...describeFacebook(constants),
  });
  changeTemplate("ios/App/Podfile", [
    ["platform :ios, '15.0'", `platform :ios, '${OLDEST_IOS}'`],
    // Without this part the plugin has nobody to report to.
    [/(pod 'CapacitorFirebaseAnalytics)('.*)([\s\S]*)# Add your Pods here/, "$1$2$3$1/Analytics$2"],
  ]);

  const pbx = project.getPbxProject();
  const group = pbx.findPBXGroupKey({ path: "App" });
  for (const file of ["AppDelegate.swift", "SceneDelegate.swift", "PrivacyInfo.xcprivacy"]) {
    copyFileSync(join(root, "phone/native", file), target(file));
  }
  copyFileSync(firebase, target(basename(firebase)));
  for (const file of ["PrivacyInfo.xcprivacy", basename(firebase)]) {
    carry(pbx, file, addFile(pbx, file, group));
  }
  translate(pbx, group, trackingTexts);
}

const target = (file) => join(app, "ios/App/App", file);

function describeFacebook({ FACEBOOK_APP_ID: id, FB_CLIENT_TOKEN: token, APP_DISPLAY_NAME: name }) {
  if (!id) return {};
  return {
    FacebookAppID: id,
    FacebookClientToken: token,
    FacebookDisplayName: name,
    FacebookAutoLogAppEventsEnabled: false,
    FacebookAdvertiserIDCollectionEnabled: false,
    CFBundleURLTypes: [{ CFBundleURLSchemes: [`fb${id}`] }],
    LSApplicationQueriesSchemes: ["fbapi", "fbauth2", "fb-messenger-share-api"],
  };
}

/** What the system's tracking question says, by language. */
async function readTrackingTexts() {
  const { allTexts } = await tsImport("../src/core/texts/loc.ts", import.meta.url);
  const texts = Object.entries(allTexts).map(async ([language, load]) => {
    const { App } = (await load()).default;
    return [language === "zh" ? "zh-Hans" : language, App.ns_user_tracking_usage_description];
  });
  return Object.fromEntries(await Promise.all(texts));
}

/** The web view knows only those of the player's languages that the app itself has. */
function translate(pbx, group, texts) {
  const name = "InfoPlist.strings";
  const allLanguages = pbx.pbxCreateVariantGroup(name);
  pbx.addToPbxGroup(allLanguages, group);
  carry(pbx, name, allLanguages);
  for (const [language, text] of Object.entries(texts)) {
    const folder = `${language}.lproj`;
    mkdirSync(target(folder), { recursive: true });
    writeFileSync(target(join(folder, name)), `NSUserTrackingUsageDescription = ${JSON.stringify(text)};\n`);
    addFile(pbx, `${folder}/${name}`, allLanguages, language);
    pbx.addKnownRegion(language);
  }
}

function addFile(pbx, path, group, name = basename(path)) {
  const { fileRef } = pbx.addFile(path, group);
  const reference = pbx.pbxFileReferenceSection()[fileRef];
  // Xcode would take "undefined" for a value.
  const known = Object.entries(reference).filter(([, value]) => value !== undefined);
  pbx.pbxFileReferenceSection()[fileRef] = { ...Object.fromEntries(known), name: `"${name}"` };
  return fileRef;
}

/** Puts a file, or a group of translations, into the finished app. */
function carry(pbx, basename, fileRef) {
  const resource = { uuid: pbx.generateUuid(), fileRef, basename, group: "Resources" };
  pbx.addToPbxBuildFileSection(resource);
  pbx.addToPbxResourcesBuildPhase(resource);
}
