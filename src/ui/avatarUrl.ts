const AVATARS = 30;

/** The picture of an avatar by its number, from 1. For one that the game doesn't have it is the first. */
export const cannedAvatarPath = (n: number) =>
  `/assets/avatars/avatar_${String(n >= 1 && n <= AVATARS ? n : 1).padStart(2, "0")}.png`;

/** What a profile says of its picture, as an address. */
export function resolveAvatarUrl(avatar?: string, customUrl?: string, fallback = 1): string {
  if (avatar?.startsWith("Avatar:")) return cannedAvatarPath(Number.parseInt(avatar.split(":")[1], 10));
  if (avatar === "profile_picture" && customUrl) return customUrl;
  if (avatar && /^(https?:\/\/|\/assets\/)/.test(avatar)) return avatar;
  return cannedAvatarPath(fallback);
}
