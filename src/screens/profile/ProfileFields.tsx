/*
 * Draws the input for the name and the choice of faces for a profile draft. Both write straight
 * into the draft's signals and save nothing themselves; whoever owns the draft decides when to
 * send it. The faces are radio inputs cut from one shared picture.
 */
import { Loc } from "../../core/texts/loc";
import { useJuicyButton } from "../../ui/pressFeedback";
import styles from "./ProfileFields.module.css";
import { AVATARS, LONGEST_NAME, type ProfileDraft } from "./profileDraft";

interface ProfileFieldsProps {
  draft: ProfileDraft;
  /** In the order in which they are offered. */
  avatars?: number[];
}

/**
 * The order of `avatars` changes only where a face stands. Its number still decides which part of
 * the picture is shown and what is saved.
 */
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
          // Kept just as typed, blanks included; `saveDraft` trims it. The input's own limit
          // counts those blanks too.
          draft.name.value = currentTarget.value;
        }}
      />
    </label>
    <h2 class={styles.title}>{Loc.get("Auth", "avatar_label")}</h2>
    <div class={styles.avatars} role="radiogroup" aria-label={Loc.get("Auth", "avatar_label")}>
      {avatars.map((number) => (
        <Face key={number} number={number} chosen={draft.avatar} />
      ))}
    </div>
  </>
);

/** All faces are one picture, with five rows of six: a slow line brings that much sooner than thirty. */
const placeOf = (number: number) => `${((number - 1) % 6) * 20}% ${Math.floor((number - 1) / 6) * 25}%`;

/**
 * Faces are numbered from 1. Number 12 has the index 11: column 11 % 6 = 5 and row 1, so its
 * background stands at "100% 25%". The steps of 20% and 25% come from five gaps between six
 * columns and four gaps between five rows.
 */
function Face({ number, chosen }: { number: number; chosen: ProfileDraft["avatar"] }) {
  return (
    <input
      ref={useJuicyButton<HTMLInputElement>({})}
      type="radio"
      name="avatar"
      class={styles.face}
      style={{ backgroundPosition: placeOf(number) }}
      aria-label={`${Loc.get("Auth", "avatar_label")} ${number}`}
      checked={chosen.value === number}
      onChange={() => {
        chosen.value = number;
      }}
    />
  );
}
