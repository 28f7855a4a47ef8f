import { copyFileSync } from "node:fs";
import { join } from "node:path";
import { app, changeTemplate } from "./capacitor.mjs";

/** Everything in which the Android project differs from Capacitor's template. */
export async function changeAndroid(project, { version, build, constants, ads, firebase }) {
  changeTemplate("android/app/build.gradle", [
    ["versionCode 1", `versionCode ${build}`],
    ['versionName "1.0"', `versionName "${version}"`],
  ]);
  const manifest = project.getAndroidManifest();
  // The key store stays on the phone: with a restored copy the app could not read its own data.
  manifest.setAttrs("manifest/application", { "android:allowBackup": "false" });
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
  copyFileSync(firebase, join(app, "android/app/google-services.json"));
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
