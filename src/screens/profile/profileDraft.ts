import { type Signal, signal } from "@preact/signals";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import type { PlayerProfile } from "../../live/social/playerProfile";
import { SocialErrorCodes } from "../../live/social/socialCommand";

const SHORTEST_NAME = 3;
export const LONGEST_NAME = 30;

/** The numbers of the pictures among which players choose. */
export const AVATARS = Array.from({ length: 30 }, (_, index) => index + 1);

/** A name and a face that the player may still change. */
export interface ProfileDraft {
  name: Signal<string>;
  avatar: Signal<number>;
  /** What stands against the name, as a text of the sheet "Profile". */
  error: Signal<string>;
}

const nameErrors: Record<number, string> = {
  [SocialErrorCodes.ScreennameTooShort]: "screen_name_too_short",
  [SocialErrorCodes.ScreennameTooLong]: "screen_name_too_long",
  [SocialErrorCodes.ScreennameProfane]: "screen_name_profane",
  [SocialErrorCodes.ScreennameTaken]: "screen_name_taken",
  [SocialErrorCodes.ScreennameTooFrequent]: "screen_name_too_frequent",
};

export const createDraft = (name: string, avatar: number): ProfileDraft => ({
  name: signal(name),
  avatar: signal(avatar),
  error: signal(""),
});

/** Answers with the new profile, or else leaves the reason in the draft. `screen` is for the log. */
export async function saveDraft(draft: ProfileDraft, screen: string): Promise<PlayerProfile | null> {
  const name = draft.name.value.trim();
  draft.error.value = "";
  if (name.length < SHORTEST_NAME) draft.error.value = "screen_name_too_short";
  if (name.length > LONGEST_NAME) draft.error.value = "screen_name_too_long";
  if (draft.error.value) return null;

  const avatar = `Avatar: ${draft.avatar.value}`;
  const { successful, errorCode, me } = await services.social.updateScreenName(name, avatar);
  if (successful && me) return me;
  Log.Warn(`[${screen}] update failed — errorCode=${errorCode}`);
  draft.error.value = nameErrors[errorCode] ?? "screen_name_unknown_error";
  return null;
}
