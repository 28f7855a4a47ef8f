import { Loc } from "../../core/texts/loc";
import { cannedAvatarPath } from "../../ui/avatarUrl";
import { Button } from "../../ui/Button";
import styles from "./ProfileFields.module.css";
import { AVATARS, LONGEST_NAME, type ProfileDraft } from "./profileDraft";

interface ProfileFieldsProps {
  draft: ProfileDraft;
  /** In the order in which they are offered. */
  avatars?: number[];
}

const avatarName = (number: number) => `${Loc.get("Auth", "avatar_label")} ${number}`;

export const ProfileFields = ({ draft, avatars = AVATARS }: ProfileFieldsProps) => (
  <>
    <label class={styles.name} for="profile-name">
      {Loc.get("Auth", "name_label")}
      <input
        id="profile-name"
        value={draft.name.value}
        maxLength={LONGEST_NAME}
        placeholder={Loc.get("Auth", "name_placeholder")}
        autocomplete="nickname"
        onInput={({ currentTarget }) => {
          draft.name.value = currentTarget.value;
        }}
      />
    </label>
    <h2 class={styles.title}>{Loc.get("Auth", "avatar_label")}</h2>
    <div class={styles.avatars}>
      {avatars.map((number) => (
        <Button
          key={number}
          look="plain"
          class={styles.avatar}
          aria-label={avatarName(number)}
          aria-pressed={draft.avatar.value === number}
          onClick={() => {
            draft.avatar.value = number;
          }}
        >
          <img src={cannedAvatarPath(number)} alt={avatarName(number)} />
        </Button>
      ))}
    </div>
  </>
);
