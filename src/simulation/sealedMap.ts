import { base64Decode, base64Encode } from "@bufbuild/protobuf/wire";
import { KeptMap } from "../core/keptMap";
import { device } from "../platform/device";
import { decrypt, encrypt } from "./saves/saveFormat";

/**
 * For notes that are worth something to the player: encrypted like saves, and good for one place only, so that nobody
 * writes themselves a prize or takes another player's.
 */
export class SealedMap<Key, Value> extends KeptMap<Key, Value> {
  protected seal(text: string): string {
    return base64Encode(encrypt(this.storageKey + text));
  }

  protected unseal(kept: string): string {
    // Earlier versions sealed nothing. On phones, where things are bought for money, only the game can have written it.
    if (device.isNative && kept.startsWith("[")) return kept;
    const text = decrypt(base64Decode(kept));
    if (!text.startsWith(this.storageKey)) throw new Error("it was written for another place");
    return text.slice(this.storageKey.length);
  }
}
