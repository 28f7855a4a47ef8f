import { network } from "../platform/network";

/** Asked once a start: she would freeze in the middle of a movement whenever the line changes. */
const standsStill = network.isSlow() || matchMedia("(prefers-reduced-motion: reduce)").matches;

export const captainPicture = (pose: string) =>
  `/assets/common/narrator/narrator_${pose}.${standsStill ? "png" : "gif"}`;

interface CaptainProps {
  size: number;
  pose?: string;
  class?: string;
}

/** The otter who leads the player through the game. */
export const Captain = ({ size, pose = "idle", class: extraClass }: CaptainProps) => (
  <img class={extraClass} src={captainPicture(pose)} alt="" width={size} height={size} />
);
