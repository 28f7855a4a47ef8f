// Puts a human head together: back hair, shoulders, face, hair, hat. The face is 224 wide around 0,0.
import { type CutName, clothes } from "./clothes";
import { blush, brows, type Eye, eyes, type Mouth, mouth, type NoseKind, nose } from "./face";
import type { Piece } from "./hats";
import { both, ellipse, flesh, group, shadow } from "./pen";

const heads = {
  child: "0 -118, 78 -104, 118 -44, 122 24, 102 82, 54 114, 0 120",
  soft: "0 -126, 74 -110, 112 -50, 112 18, 92 78, 42 120, 0 130",
  long: "0 -130, 72 -114, 106 -50, 104 26, 88 90, 42 134, 0 142",
  square: "0 -126, 76 -110, 112 -50, 112 26, 104 86, 62 128, 0 136",
  wide: "0 -120, 80 -106, 118 -46, 126 30, 114 88, 64 124, 0 130",
};

export interface Person {
  skin: string;
  head?: keyof typeof heads;
  /** Leaning of the head in degrees, and where the face looks in pixels. */
  tilt?: number;
  turn?: number;
  wears: readonly [cut: CutName, color: string, trim: string];
  /** Hair behind the shoulders. */
  back?: string;
  ears?: boolean;
  /** Beard, freckles: on the skin, under the features. */
  skinMarks?: string;
  eyes?: Partial<Eye>;
  rightEye?: Partial<Eye>;
  /** Replaces the eyes, e.g. by closed ones. */
  drawnEyes?: string;
  brow?: { color: string; y?: readonly [number, number, number]; x?: number; w?: number; width?: number };
  nose?: NoseKind;
  mouth?: Partial<Mouth>;
  /** Replaces the mouth. */
  drawnMouth?: string;
  /** Moustache, glasses, eyepatch. */
  over?: string;
  hair?: readonly Piece[];
  hat?: Piece;
  front?: string;
}

export function person(p: Person): string {
  const { skin, turn = 0, tilt = 0 } = p;
  const face = both(heads[p.head ?? "soft"]);
  const ear = (side: 1 | -1) => {
    const x = side * 111 - turn * 0.5;
    return (
      flesh(ellipse(x, 12, 19, 27), skin, 9) +
      flesh(ellipse(x + side * 2, 14, 9, 15), "#d9786a", 5, { opacity: 0.45 })
    );
  };
  const features =
    (p.skinMarks ?? "") +
    blush(72, 46, skin) +
    (p.drawnEyes ?? eyes({ x: 49, y: 2, skin, ...p.eyes }, p.rightEye)) +
    (p.brow
      ? brows(p.brow.x ?? 50, p.brow.y ?? [-42, -52, -44], p.brow.w ?? 25, p.brow.width ?? 13, p.brow.color)
      : "") +
    nose(p.nose ?? "button", 36, skin, turn * 0.35) +
    (p.drawnMouth ?? mouth({ y: 78, w: 36, skin, ...p.mouth })) +
    (p.over ?? "");
  const hair = p.hair ?? [];
  const covered = [face, ...hair.map((piece) => piece.outline)];
  const head =
    (p.ears === false ? "" : ear(-1) + ear(1)) +
    flesh(face, skin, 26) +
    group(features, `translate(${turn} 0)`) +
    hair.map((piece) => shadow(face, piece.outline, 3, 9, 0.4) + piece.drawn).join("") +
    (p.hat ? shadow(covered, p.hat.outline, 4, 15) + p.hat.drawn : "");
  return (
    group(p.back ?? "", `rotate(${tilt} 0 120)`) +
    clothes(...p.wears, skin, face) +
    group(head + (p.front ?? ""), `rotate(${tilt} 0 120)`)
  );
}
