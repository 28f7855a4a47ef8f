/*
 * Offers the terms of service and the privacy policy as link buttons that open in the in-app
 * browser, with addresses taken from the build settings.
 */
import { buildSettings } from "../../core/settings/buildSettings";
import { Loc } from "../../core/texts/loc";
import { inAppBrowser } from "../../platform/inAppBrowser";
import { Button } from "../../ui/Button";

/**
 * The label is a key in the Profile texts and not the wording itself.
 */
const LegalLink = ({ label, address }: { label: string; address: string }) => (
  <Button look="link" onClick={() => inAppBrowser.open(address)}>
    {Loc.get("Profile", label)}
  </Button>
);

export const TermsLink = () => (
  <LegalLink label="settingsdialog_termsofservice" address={buildSettings.termsAddress} />
);

export const PrivacyPolicyLink = () => (
  <LegalLink label="settingsdialog_privacypolicy" address={buildSettings.privacyAddress} />
);
