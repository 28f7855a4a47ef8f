/** The picture of avatar 1 to 30. */
export const cannedAvatarPath = (n: number) => `/assets/avatars/avatar_${String(n).padStart(2, "0")}.png`;

/** What a profile says of its picture, as an address. */
export function resolveAvatarUrl(avatar?: string, customUrl?: string, fallback?: number): string {
  if (avatar?.startsWith("Avatar:")) return cannedAvatarPath(Number.parseInt(avatar.split(":")[1], 10) || 1);
  if (avatar === "profile_picture" && customUrl) return customUrl;
  if (avatar && /^(https?:\/\/|\/assets\/)/.test(avatar)) return avatar;
  return cannedAvatarPath(fallback && fallback > 0 ? fallback : 1);
}
