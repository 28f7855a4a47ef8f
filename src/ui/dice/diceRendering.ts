import type { ContentTemplate } from "../../core/content/contentManager";

/** The picture of the die that everybody has. */
export const PLAIN_DICE_THUMB = "/assets/dice-skins/Default/White/thumb.png";

/** How a dice skin is drawn, in the words of its template. Texts are empty where it says nothing. */
export function getDiceRendering({ components: { tileStyle } }: ContentTemplate) {
  const { diceAssetFolder = "", diceBodyColor = "", diceDotsColor = "" } = tileStyle ?? {};
  const folder = diceAssetFolder && `/assets/dice-skins/${diceAssetFolder}`;
  return {
    diceAssetFolder,
    diceBodyColor,
    diceDotsColor,
    textureUrl: folder && !diceBodyColor ? `${folder}/DiceUV.png` : "",
    thumbUrl: folder && `${folder}/thumb.png`,
  };
}
