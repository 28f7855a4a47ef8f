import { services } from "../core/services";

/** The player's name and the number of their avatar, as their own screens show them. They follow their changes. */
export function getOwnProfile(): { name: string; avatar: number } {
  const profile = services.social.currentProfile;
  return {
    name: profile?.screenNameWithoutSuffix || "Player One",
    avatar: Number.parseInt(profile?.cannedAvatarIcon ?? "", 10) || 1,
  };
}
