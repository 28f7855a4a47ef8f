import { useSignal } from "@preact/signals";
import { useMemo } from "preact/hooks";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { shuffled } from "../../core/shuffled";
import { Loc } from "../../core/texts/loc";
import { SocialErrorCodes } from "../../live/social/socialCommand";
import { gameState } from "../../simulation/gameState";
import { cannedAvatarPath } from "../common/avatarUrl";
import { Button } from "../common/Button";
import { Card } from "../common/Card";
import { PageHeader } from "../common/Page";
import styles from "./PickAvatarPage.module.css";

const AVATARS = Array.from({ length: 30 }, (_, index) => index + 1);
const SHORTEST_NAME = 3;
const LONGEST_NAME = 30;

/** Texts of the sheet "Profile" by what the service has against a name. */
const nameErrors: Record<number, string> = {
  [SocialErrorCodes.ScreennameTooShort]: "screen_name_too_short",
  [SocialErrorCodes.ScreennameTooLong]: "screen_name_too_long",
  [SocialErrorCodes.ScreennameProfane]: "screen_name_profane",
  [SocialErrorCodes.ScreennameTaken]: "screen_name_taken",
  [SocialErrorCodes.ScreennameTooFrequent]: "screen_name_too_frequent",
};

/** Here a newcomer gives himself a name and a face. */
export function PickAvatarPage({ onComplete }: { onComplete: () => unknown }) {
  const avatars = useMemo(() => shuffled(AVATARS), []);
  const avatar = useSignal(avatars[0]!);
  const name = useSignal(gameState.playerProfile.screenNameWithoutSuffix || "Player");
  const error = useSignal("");
  const isSaving = useSignal(false);

  async function save(): Promise<void> {
    const wanted = name.value.trim();
    error.value = "";
    if (wanted.length < SHORTEST_NAME) error.value = "screen_name_too_short";
    if (wanted.length > LONGEST_NAME) error.value = "screen_name_too_long";
    if (error.value) return;

    isSaving.value = true;
    const { successful, errorCode, me } = await services.social.updateScreenName(
      wanted,
      `Avatar: ${avatar.value}`,
    );
    if (successful && me) {
      services.preferences.SetString("PlayerName", me.screenNameWithoutSuffix);
      services.preferences.SetInt("PlayerAvatar", avatar.value);
      await onComplete();
    } else {
      Log.Warn(`[PickAvatarPage] update failed — errorCode=${errorCode}`);
      error.value = nameErrors[errorCode] ?? "screen_name_unknown_error";
    }
    isSaving.value = false;
  }

  return (
    <div class={styles.page}>
      <PageHeader title={Loc.get("Auth", "customize_profile_title")} />
      <Card class={styles.card}>
        <label class={styles.name}>
          {Loc.get("Auth", "name_label")}
          <input
            value={name.value}
            maxLength={LONGEST_NAME}
            placeholder={Loc.get("Auth", "name_placeholder")}
            autocomplete="nickname"
            onInput={({ currentTarget }) => {
              name.value = currentTarget.value;
            }}
          />
        </label>
        <h2>{Loc.get("Auth", "avatar_label")}</h2>
        <div class={styles.avatars}>
          {avatars.map((number) => (
            <Button
              key={number}
              look="plain"
              class={styles.avatar}
              aria-label={`Avatar ${number}`}
              aria-pressed={avatar.value === number}
              onClick={() => {
                avatar.value = number;
              }}
            >
              <img src={cannedAvatarPath(number)} alt={`Avatar ${number}`} />
            </Button>
          ))}
        </div>
      </Card>
      <footer class={styles.footer}>
        {error.value && <p role="alert">{Loc.get("Profile", error.value)}</p>}
        <Button look="primary" size="large" wide disabled={isSaving.value} onClick={save}>
          {isSaving.value ? Loc.get("Auth", "saving") : Loc.get("App", "buttontext_continue")}
        </Button>
      </footer>
    </div>
  );
}
