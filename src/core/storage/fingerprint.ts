import { base64Encode } from "@bufbuild/protobuf/wire";

export const FINGERPRINT_BYTES = 16;

/** Each encrypted block depends on all before it: the last one tells any two saves apart. Empty for none. */
export const fingerprintOf = (save: Uint8Array = new Uint8Array()) =>
  base64Encode(save.slice(-FINGERPRINT_BYTES));
