/*
 * Offers the choice between placing the fleet by hand and having it placed by chance. The first
 * opens the DeployOverlay in place of this screen, the second commits a random fleet directly.
 * Both end in `commitFleetLayout`, and the component vanishes when the match state holds ships for
 * the player.
 */
import { useSignal } from "@preact/signals";
import { useContext } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { runtime } from "../../platform/runtime";
import { Avatar } from "../../ui/Avatar";
import { cannedAvatarPath } from "../../ui/avatarUrl";
import { Button } from "../../ui/Button";
import { FtueHighlightable } from "../../ui/FtueHighlightable";
import { useBusy } from "../../ui/useBusy";
import { AvatarReel } from "../hud/AvatarReel";
import { GamePageContext } from "../page/matchSession";
import { autoPlaceFleet } from "../rules/fleet";
import { getShipPlacements } from "../rules/matchFleets";
import { commitFleetLayout } from "./commitFleet";
import { DeployOverlay } from "./DeployOverlay";
import styles from "./FleetSetup.module.css";

const text = (key: string) => Loc.get("Game", key);

/** Before the first turn: who meets whom, and the player's fleet, by hand or by chance. */
export function FleetSetup() {
  const match = useContext(GamePageContext);
  const isDeploying = useSignal(false);
  const departure = useBusy();
  // Empty until the match has a state. The section is then drawn without content, so nothing can
  // be chosen too early.
  const state = match.state.value;
  // Checked before `isDeploying`, so the overlay also disappears once the fleet is in the state;
  // nothing here sets `isDeploying` back. The hooks stand above these returns because they have to
  // run in the same order on every drawing.
  if (state && getShipPlacements(state, match.myId).length > 0) return null;
  if (isDeploying.value) return <DeployOverlay />;

  const deploy = () => {
    window.__ftueEmit?.("ButtonClicked", "DeployFleetButton");
    isDeploying.value = true;
  };
  const autoPlace = () => {
    window.__ftueEmit?.("AutoPlaceTapped");
    // Every tap draws a new fleet, so a second attempt after a failed commit may send a different
    // one.
    const fleet = autoPlaceFleet(match.config, runtime.random);
    // The section is inert while this is under way, which keeps a second tap from committing
    // another fleet. "auto" tells the commit that the player placed nothing by hand.
    return departure.run(() => commitFleetLayout(match, fleet, "auto"));
  };
  // The title, both players and the buttons appear together with the state. The opponent's reel is
  // animated only if `isOpponentDrawn` is set. While a commit is running, the second button shows
  // the loading text.
  return (
    <section class={styles.start} inert={departure.busy}>
      {state && (
        <>
          <h1 class={styles.title} data-toast-room>
            {text("start_battle")}
          </h1>
          <div class={styles.players}>
            <figure>
              <Avatar src={cannedAvatarPath(match.playerAvatar)} size={98} color="var(--foam)" />
              <figcaption>{text("you")}</figcaption>
            </figure>
            <em>{text("vs")}</em>
            <figure>
              <AvatarReel
                opponent={match.opponent}
                size={90}
                ringColor="#c01439"
                animate={match.isOpponentDrawn}
              />
              <figcaption>{match.opponent.name}</figcaption>
            </figure>
          </div>
          <div class={styles.choices}>
            <FtueHighlightable highlightKey="DeployFleetButton">
              <Button look="primary" size="large" wide haptic="medium" onClick={deploy}>
                {text("deploy_fleet")}
              </Button>
            </FtueHighlightable>
            <span>{text("or")}</span>
            <Button size="large" haptic="medium" onClick={autoPlace}>
              {departure.busy ? Loc.get("System", "loading_text_ellipsis") : text("auto_place")}
            </Button>
          </div>
        </>
      )}
    </section>
  );
}
