import { cbc } from "@noble/ciphers/aes.js";
import { sha1 } from "@noble/hashes/legacy.js";
import { pbkdf2 } from "@noble/hashes/pbkdf2.js";
import { buildSettings } from "../../core/settings/buildSettings";

// A save is the player's JSON text, two bytes a character, encrypted with AES-256. The same key and vector serve
// every save of a build, so equal states give equal saves. The browser's own cipher answers only later, when the page may
// be gone, and not at all on pages that came by an insecure way.

const PBKDF2_ITERATIONS = 1000;
const AES_KEY_BYTES = 32;
const SECRET_BYTES = AES_KEY_BYTES + 16;

/** The key and the vector. */
let secret: Uint8Array | undefined;

/** Lets the browser derive the key beside the page's own work, where it does: later, that would hold up the start. */
export async function prepareCipher(): Promise<void> {
  const { subtle } = crypto;
  if (!subtle || secret) return;
  const { savePassPhrase, saveSalt } = buildSettings;
  const phrase = await subtle.importKey("raw", utf8(savePassPhrase), "PBKDF2", false, ["deriveBits"]);
  const derivation = {
    name: "PBKDF2",
    hash: "SHA-1",
    salt: utf8(saveSalt),
    iterations: PBKDF2_ITERATIONS,
  };
  secret = new Uint8Array(await subtle.deriveBits(derivation, phrase, SECRET_BYTES * 8));
}

const utf8 = (text: string) => new TextEncoder().encode(text);

function cipher() {
  const { savePassPhrase, saveSalt } = buildSettings;
  secret ??= pbkdf2(sha1, savePassPhrase, saveSalt, { c: PBKDF2_ITERATIONS, dkLen: SECRET_BYTES });
  return cbc(secret.subarray(0, AES_KEY_BYTES), secret.subarray(AES_KEY_BYTES));
}

function encodeUtf16LE(text: string): Uint8Array<ArrayBuffer> {
  const units = new Uint16Array(text.length);
  for (let index = 0; index < text.length; index++) units[index] = text.charCodeAt(index);
  return new Uint8Array(units.buffer);
}

const decodeUtf16LE = (bytes: Uint8Array): string =>
  new TextDecoder("utf-16le", { ignoreBOM: true }).decode(bytes);

export const encrypt = (text: string): Uint8Array =>
  text === "" ? new Uint8Array() : cipher().encrypt(encodeUtf16LE(text));

/** Fails on what was not encrypted with this build's key. */
export const decrypt = (bytes: Uint8Array): string =>
  bytes.length === 0 ? "" : decodeUtf16LE(cipher().decrypt(bytes));
