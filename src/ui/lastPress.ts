let byKey = false;

/** Screen readers click without a key or a finger. Taps that the game makes itself don't count. */
const note = ({ type, detail, isTrusted }: UIEvent) => {
  if (isTrusted) byKey = type !== "pointerdown" && detail === 0;
};
for (const type of ["keydown", "pointerdown", "click"] as const) {
  window.addEventListener(type, note, { capture: true });
}

/** Whether the player's last press was made without a pointer: then the focus has to be where the next one belongs. */
export const isPlayedByKey = () => byKey;
