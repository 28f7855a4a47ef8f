import { base64Decode, base64Encode } from "@bufbuild/protobuf/wire";
import type { Seal } from "../core/keptMap";
import { decrypt, encrypt } from "./saves/saveFormat";

/**
 * For notes that are worth something to the player: encrypted like saves, and good for one place only, so that nobody
 * writes themselves a prize or takes another player's.
 */
export const playerSeal: Seal = {
  close: (text, place) => base64Encode(encrypt(place + text)),
  open(kept, place) {
    const text = decrypt(base64Decode(kept));
    if (!text.startsWith(place)) throw new Error("it was written for another place");
    return text.slice(place.length);
  },
};
