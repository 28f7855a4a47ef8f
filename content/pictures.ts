/*
 * Collects picture paths by reading all entries, walking every message inside them and asking the
 * table below what each one names. The Set drops repeats, such as a skin shared by several offers.
 */
import type {
  AssetRef,
  DuelJourneyLocalComponent_Character as Character,
  LimitedTimeOfferComponent,
  TileStyleComponent,
} from "../src/schema/generated/game_pb";
import { messagesIn, readEntries } from "./entries";
import { sources } from "./sources";

/**
 * Keys are protobuf type names; messages of other types add no paths. Asset paths lose their
 * leading slash, and dice add DiceUV.png only when they have no body colour.
 */
const picturesOf: Record<string, ((message: never) => string[]) | undefined> = {
  "game.AssetRef": ({ path }: AssetRef) => [path.slice(1)],
  "game.TileStyleComponent": ({ diceAssetFolder: folder, diceBodyColor }: TileStyleComponent) => [
    `assets/dice-skins/${folder}/thumb.png`,
    ...(diceBodyColor ? [] : [`assets/dice-skins/${folder}/DiceUV.png`]),
  ],
  "game.LimitedTimeOfferComponent": ({ skinKey }: LimitedTimeOfferComponent) => [
    `assets/shop/LTO/${skinKey}.png`,
    `assets/LTO/pop_up/${skinKey}.png`,
  ],
  "game.DuelJourneyLocalComponent.Character": ({ botIcon }: Character) => [
    `assets/duel-journey/${botIcon}.png`,
    `assets/duel-journey/${botIcon}Bkg.png`,
  ],
};

/** Paths under public/ of all pictures that the content names. */
export const pictures = [
  ...new Set(
    readEntries(sources)
      .flatMap(({ components }) => [...messagesIn(components)])
      .flatMap((message) => picturesOf[message.$typeName]?.(message as never) ?? []),
  ),
];
