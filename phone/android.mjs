import { copyFileSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { root } from "../scripts/prepare.mjs";
import { app, changeTemplate } from "./capacitor.mjs";

export const NOTIFICATION_ICON = "ic_notification";

/** Everything in which the Android project differs from Capacitor's template. */
export async function changeAndroid(project, { version, build, constants, ads, firebase }) {
  changeTemplate("android/app/build.gradle", [
    ["versionCode 1", `versionCode ${build}`],
    ['versionName "1.0"', `versionName "${version}"`],
  ]);
  keepLettersInWindow(constants.ANDROID_BUNDLE_NAME);
  const manifest = project.getAndroidManifest();
  await keepDataOnPhone(project, manifest);
  const { FACEBOOK_APP_ID: facebookId, FB_CLIENT_TOKEN: facebookToken } = constants;
  const settings = {
    "com.google.android.gms.ads.APPLICATION_ID": ads.Android.Configuration.AdMob.AppId,
    // Nothing is collected before the player has chosen.
    "com.google.android.gms.ads.DELAY_APP_MEASUREMENT_INIT": true,
    firebase_analytics_collection_enabled: false,
    firebase_messaging_auto_init_enabled: false,
    ...(facebookId && {
      // The kit takes the letters away again: without them Android would read a number.
      "com.facebook.sdk.ApplicationId": `fb${facebookId}`,
      "com.facebook.sdk.ClientToken": facebookToken,
      "com.facebook.sdk.AutoLogAppEventsEnabled": false,
      "com.facebook.sdk.AdvertiserIDCollectionEnabled": false,
    }),
  };
  for (const [name, value] of Object.entries(settings)) {
    const setting = `<meta-data android:name="${name}" android:value="${value}" />`;
    manifest.injectFragment("manifest/application", setting);
  }
  await allowAdServices(project, manifest);
  await addNotificationIcon(project, manifest);
  copyFileSync(firebase, join(app, "android/app/google-services.json"));
}

/** Android enlarges all letters by up to twice. With more than this, buttons leave a small phone's window. */
function keepLettersInWindow(appId) {
  const limit = `extends BridgeActivity {

    @Override
    protected void load() {
        super.load();
        android.webkit.WebSettings settings = getBridge().getWebView().getSettings();
        settings.setTextZoom(Math.min(settings.getTextZoom(), 130));
    }
}`;
  const file = `android/app/src/main/java/${appId.replaceAll(".", "/")}/MainActivity.java`;
  changeTemplate(file, [["extends BridgeActivity {}", limit]]);
}

/** The key store stays there: with a restored copy, or one brought to a new phone, the app could not read its own data. */
async function keepDataOnPhone(project, manifest) {
  const places = ["root", "file", "database", "sharedpref", "external"];
  const none = places.map((place) => `<exclude domain="${place}" path="." />`).join("");
  const rules = `<data-extraction-rules><device-transfer>${none}</device-transfer></data-extraction-rules>`;
  await project.addResource("xml", "data_extraction.xml", rules);
  manifest.setAttrs("manifest/application", {
    "android:allowBackup": "false",
    // From Android 12 on, only these say what a new phone gets.
    "android:dataExtractionRules": "@xml/data_extraction",
  });
}

/** The kits for ads and analytics both bring this setting, and the build stops at their quarrel. */
async function allowAdServices(project, manifest) {
  const services = '<ad-services-config><attribution allowAllToAccess="true" /></ad-services-config>';
  await project.addResource("xml", "ad_services.xml", services);
  manifest.setAttrs("manifest", { "xmlns:tools": "http://schemas.android.com/tools" });
  manifest.injectFragment(
    "manifest/application",
    '<property android:name="android.adservices.AD_SERVICES_CONFIG" android:resource="@xml/ad_services" tools:replace="android:resource" />',
  );
}

/** Reminders find it by the name in Capacitor's settings, messages from outside by that in the manifest. */
async function addNotificationIcon(project, manifest) {
  const icon = readFileSync(join(root, "phone/pictures/notification.xml"), "utf8");
  await project.addResource("drawable", `${NOTIFICATION_ICON}.xml`, icon);
  manifest.injectFragment(
    "manifest/application",
    `<meta-data android:name="com.google.firebase.messaging.default_notification_icon" android:resource="@drawable/${NOTIFICATION_ICON}" />`,
  );
}
