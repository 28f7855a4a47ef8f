import { useEffect, useMemo, useState } from "preact/hooks";
import { runtime } from "../../platform/runtime";
import { resolveAvatarUrl } from "../../ui/avatarUrl";
import { pickRandom } from "../rules/chance";
import { OPPONENTS, type OpponentInfo } from "../rules/opponents";
import styles from "./AvatarReel.module.css";

const FACES = 12;

interface AvatarReelProps {
  opponent: OpponentInfo;
  size?: number;
  pool?: readonly OpponentInfo[];
  durationMs?: number;
  animate?: boolean;
  ringColor?: string;
  /** In place of faces by chance; the opponent's comes last. */
  sequence?: readonly OpponentInfo[];
  onComplete?: () => void;
}

/** Faces that pass by; the last one is the opponent's. */
function buildAvatarReelSequence(opponent: OpponentInfo, pool: readonly OpponentInfo[]): OpponentInfo[] {
  const others = pool.filter(({ avatar }) => avatar !== opponent.avatar);
  const passing = Array.from({ length: FACES - 1 }, () => pickRandom(others, runtime.random) ?? opponent);
  return [...passing, opponent];
}

/** Spins through faces like a slot machine, and stops at the opponent's. */
export function AvatarReel({
  opponent,
  size = 100,
  pool = OPPONENTS,
  durationMs = 2500,
  animate = true,
  ringColor = opponent.color,
  sequence,
  onComplete,
}: AvatarReelProps) {
  const [started, setStarted] = useState(false);
  const faces = useMemo(
    () => (animate ? [...(sequence ?? buildAvatarReelSequence(opponent, pool))].reverse() : [opponent]),
    [opponent, animate],
  );
  useEffect(() => {
    if (!animate) {
      onComplete?.();
      return;
    }
    // The strip has to be seen in its first place, or it would not move.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => setStarted(true));
    });
    const timer = setTimeout(() => onComplete?.(), durationMs);
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, []);
  const offset = started ? 0 : (faces.length - 1) * size;
  return (
    <div class={styles.reel} style={{ width: `${size}px`, height: `${size}px`, borderColor: ringColor }}>
      <div style={{ transform: `translateY(${-offset}px)`, transitionDuration: `${durationMs}ms` }}>
        {faces.map(({ avatarUrl, customAvatarUrl, avatar }, place) => (
          <img
            key={place}
            src={resolveAvatarUrl(avatarUrl, customAvatarUrl, avatar)}
            alt=""
            width={size}
            height={size}
          />
        ))}
      </div>
    </div>
  );
}
