/*
 * Composes a mail to support and hands it to mailApp. The body is gathered from the player, the
 * social profile, the environment and the device, and what is not known yet is left out or marked,
 * so it can be written before a player is loaded.
 */
import { services } from "../core/services";
import { device } from "../platform/device";
import { mailApp } from "../platform/mailApp";
import { runtime } from "../platform/runtime";
import { gameState } from "../simulation/gameState";

/** False where the build names nobody to write to. */
export const canWriteToSupport = () => services.gameConstants.supportEmail !== "";

/** Begins a mail to support that ends with what they will want to know. */
export function writeToSupport(subject: string, ...more: string[]): void {
  const { supportEmail, appDisplayName } = services.gameConstants;
  if (!supportEmail) return;
  // The three empty strings leave room above the details for the player's own words.
  const body = ["", "", "", "------- My Info -------", ...describePlayer(), ...describeDevice(), ...more];
  mailApp.open(supportEmail, `${appDisplayName} ${subject}`, body.join("\n"));
}

function describePlayer(): string[] {
  // isPlayerLoaded is asked first, so gameState.player is not touched too early.
  const player = gameState.isPlayerLoaded ? gameState.player : null;
  const { screenName } = services.social.currentProfile ?? {};
  return [
    `Player Id: ${player?.id ?? "Unknown"}`,
    ...(screenName ? [`Screen Name: ${screenName}`] : []),
    `App Version: ${services.environment.version}`,
    ...(player?.proto.installDate ? [`Player Since: ${player.installDate.toLocaleDateString()}`] : []),
  ];
}

const describeDevice = () => [
  `Sent On: ${new Date(runtime.now()).toLocaleString()}`,
  `Platform: ${device.platform}`,
  `Device: ${device.userAgent}`,
];
