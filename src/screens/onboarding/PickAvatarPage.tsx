/*
 * Lets the player edit a name and an avatar in a draft, saves it, and moves on only when saving
 * worked. `ProfileFields` changes the draft, `saveDraft` sends it, and `draft.error` brings a
 * failure back to the page.
 */
import { useMemo } from "preact/hooks";
import { services } from "../../core/services";
import { shuffled } from "../../core/shuffled";
import { Loc } from "../../core/texts/loc";
import { gameState } from "../../simulation/gameState";
import { Button } from "../../ui/Button";
import { Card } from "../../ui/Card";
import { PageHeader } from "../../ui/Page";
import { useBusy } from "../../ui/useBusy";
import { ProfileFields } from "../profile/ProfileFields";
import { AVATARS, createDraft, saveDraft } from "../profile/profileDraft";
import styles from "./PickAvatarPage.module.css";

/** Here a newcomer chooses a name and a face. */
export function PickAvatarPage({ onComplete }: { onComplete: () => unknown }) {
  // Shuffled once per visit. A new order on each render would move the faces while the player is
  // choosing.
  const avatars = useMemo(() => shuffled(AVATARS), []);
  // Made only once, or a render would throw away what was typed. The first shuffled avatar is the
  // starting choice.
  const draft = useMemo(
    () => createDraft(gameState.playerProfile.screenNameWithoutSuffix || "Player", avatars[0]!),
    [],
  );
  const { busy, run } = useBusy();

  async function save(): Promise<void> {
    const me = await saveDraft(draft, "PickAvatarPage");
    // Without a saved profile the player stays here, and neither preference is written.
    if (!me) return;
    services.preferences.SetString("PlayerName", me.screenNameWithoutSuffix);
    services.preferences.SetInt("PlayerAvatar", draft.avatar.value);
    // Awaited, so that `save` lasts until the next step is done and the button stays disabled that
    // long.
    await onComplete();
  }

  return (
    <main class={styles.page}>
      <PageHeader title={Loc.get("Auth", "customize_profile_title")} />
      <Card class={styles.card}>
        <ProfileFields draft={draft} avatars={avatars} />
      </Card>
      <footer class={styles.footer}>
        {draft.error.value && <p role="alert">{Loc.get("Profile", draft.error.value)}</p>}
        <Button look="primary" size="large" wide disabled={busy} onClick={() => run(save)}>
          {busy ? Loc.get("Auth", "saving") : Loc.get("App", "buttontext_continue")}
        </Button>
      </footer>
    </main>
  );
}
