import { once } from "../../core/once";
import { buildSettings } from "../../core/settings/buildSettings";

// A save is the player's JSON text, two bytes a character, encrypted with AES-256. The same key and vector serve
// every save of a build, so equal states give equal saves.

const PBKDF2_ITERATIONS = 1000;
const AES_KEY_BYTES = 32;
const AES_IV_BYTES = 16;

interface KeyMaterial {
  key: CryptoKey;
  iv: Uint8Array<ArrayBuffer>;
}

const ensureKeyMaterial = once(async (): Promise<KeyMaterial> => {
  const { subtle } = crypto;
  const text = new TextEncoder();
  const phrase = await subtle.importKey("raw", text.encode(buildSettings.savePassPhrase), "PBKDF2", false, [
    "deriveBits",
  ]);
  const bits = await subtle.deriveBits(
    {
      name: "PBKDF2",
      hash: "SHA-1",
      salt: text.encode(buildSettings.saveSalt),
      iterations: PBKDF2_ITERATIONS,
    },
    phrase,
    (AES_KEY_BYTES + AES_IV_BYTES) * 8,
  );
  const keyBytes = bits.slice(0, AES_KEY_BYTES);
  const key = await subtle.importKey("raw", keyBytes, "AES-CBC", false, ["encrypt", "decrypt"]);
  return { key, iv: new Uint8Array(bits, AES_KEY_BYTES) };
});

export function encodeUtf16LE(text: string): Uint8Array<ArrayBuffer> {
  const units = new Uint16Array(text.length);
  for (let index = 0; index < text.length; index++) units[index] = text.charCodeAt(index);
  return new Uint8Array(units.buffer);
}

const decodeUtf16LE = (bytes: Uint8Array): string =>
  new TextDecoder("utf-16le", { ignoreBOM: true }).decode(bytes);

export async function encrypt(text: string): Promise<Uint8Array> {
  if (text === "") return new Uint8Array();
  const { key, iv } = await ensureKeyMaterial();
  return new Uint8Array(await crypto.subtle.encrypt({ name: "AES-CBC", iv }, key, encodeUtf16LE(text)));
}

/** Fails on what was not encrypted with this build's key. */
export async function decrypt(bytes: Uint8Array): Promise<string> {
  if (bytes.length === 0) return "";
  const { key, iv } = await ensureKeyMaterial();
  const text = await crypto.subtle.decrypt({ name: "AES-CBC", iv }, key, bytes as Uint8Array<ArrayBuffer>);
  return decodeUtf16LE(new Uint8Array(text));
}
