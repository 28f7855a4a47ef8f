interface CaptainProps {
  size: number;
  class?: string;
}

/** The otter who leads the player through the game. */
export const Captain = ({ size, class: extraClass }: CaptainProps) => (
  <picture>
    <source srcset="/assets/common/narrator/narrator_idle.png" media="(prefers-reduced-motion: reduce)" />
    <img
      class={extraClass}
      src="/assets/common/narrator/narrator_idle.gif"
      alt=""
      width={size}
      height={size}
    />
  </picture>
);
