let byKey = false;

const note = ({ type, isTrusted }: Event) => {
  // Taps that the game makes itself stand for a key.
  if (isTrusted) byKey = type === "keydown";
};
for (const type of ["keydown", "pointerdown"]) window.addEventListener(type, note, { capture: true });

/** Whether the player's last press was that of a key: then the focus has to be where the next one makes sense. */
export const isPlayedByKey = () => byKey;
