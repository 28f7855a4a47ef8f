import type { ComponentChildren } from "preact";
import { Loc } from "../core/texts/loc";
import styles from "./Reward.module.css";
import { RESOURCE_ICONS, resourceName } from "./resourceIcons";

/** Devices draw the present each in its own way; here it looks like the other things. */
const PRESENT_PICTURE = "/assets/icon_gift.png";

interface PictureProps {
  src: string;
  size?: number;
  /** What players call it, unless the words beside it do. Resources are known by their pictures. */
  name?: string;
}

/** A picture by its address, or the present. */
export function Picture({ src, size = 48, name = resourceName(src) }: PictureProps) {
  const isPresent = src === RESOURCE_ICONS.present;
  return (
    <img
      class={styles.picture}
      src={isPresent ? PRESENT_PICTURE : src}
      alt={isPresent ? src : name}
      width={size}
      height={size}
    />
  );
}

interface RewardCellProps {
  /** As `resourceIcon` gives it. */
  icon: string;
  name?: string;
  size?: number;
  /** Marks what has to be used soon. */
  expiring?: boolean;
  /** Its place in a row of cells that appear one after the other. */
  index?: number;
  /** The amount, as the screen writes it. */
  children?: ComponentChildren;
}

export const RewardCell = ({ icon, name, size = 56, expiring, index, children }: RewardCellProps) => (
  <div
    class={`${styles.cell} ${index === undefined ? "" : styles.appearing}`}
    style={{ animationDelay: index === undefined ? undefined : `${index * 80}ms` }}
  >
    <Picture src={icon} size={size} name={name} />
    {expiring && <img class={styles.clock} src="/assets/common/timer_red.png" alt="" />}
    {children && <span class={styles.amount}>{children}</span>}
  </div>
);

const chests = ["wood", "silver", "gold", "supergold", "superdupergold"];

export const chestPicture = (type: string) =>
  `/assets/chests/chest_${chests.includes(type) ? type : "wood"}.png`;

interface ChestProps {
  type: string;
  size?: number;
  /** For one that can be opened. */
  pulsing?: boolean;
}

export const Chest = ({ type, size = 96, pulsing }: ChestProps) => (
  <img
    class={pulsing ? styles.pulse : undefined}
    src={chestPicture(type)}
    alt={Loc.get("Scraped", "scraped_chest_reward")}
    width={size}
    height={size}
  />
);

/** For what costs a video. */
export const VideoIcon = ({ size = 26 }: { size?: number }) => (
  <img
    src="/assets/currency/RVIcon.svg"
    alt={Loc.get("AdLadder", "w2epromptdialog_buttontext")}
    width={size}
    height={size}
  />
);
