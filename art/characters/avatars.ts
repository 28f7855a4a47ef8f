// The thirty avatars in the order of their numbers, each on its own ground.
import { backdrop, type Pattern } from "./backdrop";
import { creatures } from "./creatures";
import { group } from "./pen";
import { people } from "./people";
import { person } from "./person";

type Name = keyof typeof people | keyof typeof creatures;
/**
 * Size and position of a figure on its ground. Since x comes last, an entry can leave it out and
 * stay in the middle at 256.
 */
type Place = readonly [scale: number, y: number, x?: number];

/**
 * The position in this list is the avatar's number, so moving or inserting an entry renumbers
 * those after it.
 */
const cast: readonly (readonly [name: Name, pattern: Pattern, color: string, place?: Place])[] = [
  ["deckhand", "rays", "#6ca6d0"],
  ["captain", "waves", "#f2a65a"],
  ["gull", "clouds", "#4d8fc4"],
  ["gunner", "dots", "#3aa99f"],
  ["octopus", "bubbles", "#f5b94a", [1.08, 290]],
  ["navigator", "rings", "#e88a6a"],
  ["corsair", "stripes", "#e7b04c"],
  ["penguin", "dots", "#a9d4ee", [1.12, 300]],
  ["lookout", "waves", "#5c82b8"],
  ["helmswoman", "rays", "#f0a08a"],
  ["shark", "stripes", "#f0705f"],
  ["grandma", "dots", "#b79af0"],
  ["surfer", "waves", "#f58f6c"],
  ["cat", "rings", "#7f6bd0"],
  ["shieldmaiden", "clouds", "#46618c"],
  ["toddler", "bubbles", "#5fc28a"],
  ["walrus", "clouds", "#35507c", [1.12, 282]],
  ["aviator", "rays", "#f3b63e"],
  ["cook", "stripes", "#5bb0a8"],
  ["parrot", "dots", "#f7c64b"],
  ["drummer", "rings", "#f28fb0"],
  ["fisherman", "clouds", "#8fa9bd"],
  ["pufferfish", "bubbles", "#4d9fd0", [1.08, 270]],
  ["islander", "rays", "#35b0a2"],
  ["stoker", "stripes", "#89b6dc"],
  ["crab", "waves", "#58b7d8", [0.98, 292]],
  ["snorkeller", "dots", "#f0b24a"],
  ["turtle", "rings", "#4d8fc4"],
  ["diver", "bubbles", "#2f78a8"],
  ["cadet", "rays", "#86c58c"],
];

/**
 * Without a place a figure gets scale 1.16 and height 290. The drawings are made once, while this
 * module loads.
 */
export const avatars = cast.map(([name, pattern, color, [scale, y, x = 256] = [1.16, 290]]) => {
  // Creatures are functions that draw themselves, people are descriptions that person draws. A
  // name found in both would give the creature.
  const figure = name in creatures ? creatures[name as keyof typeof creatures]() : person(people[name]!);
  // The ground comes first because later shapes cover earlier ones. The scale acts before the
  // shift, so the figure's origin lands exactly on x and y.
  return backdrop(pattern, color) + group(figure, `translate(${x} ${y}) scale(${scale})`);
});
