import { createHmac, randomBytes, timingSafeEqual } from "node:crypto";
import type { Store } from "./store";

type Part = string | number;

/**
 * Texts that only this backend can have written, each with an end date: session tokens and the grants in
 * signed addresses. They need no record of their own and stay valid across restarts.
 */
export class Seal {
  private readonly secret: Buffer;

  constructor(
    store: Store,
    private readonly now: () => number,
  ) {
    this.secret = store.transaction(() => {
      if (!store.readBytes("secrets", "seal")) store.writeBytes("secrets", "seal", randomBytes(32));
      return store.readBytes("secrets", "seal")!;
    });
  }

  /** `expiresOn` in Unix seconds. */
  write(expiresOn: number, ...parts: Part[]): string {
    const content = Buffer.from(JSON.stringify([expiresOn, ...parts])).toString("base64url");
    return `${content}.${this.signatureOf(content)}`;
  }

  /** Nothing when the text is not ours, or its time is over. */
  read(sealed: string): Part[] {
    const [content = "", signature = ""] = sealed.split(".");
    const given = Buffer.from(signature);
    const expected = Buffer.from(this.signatureOf(content));
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return [];
    const [expiresOn, ...parts] = JSON.parse(Buffer.from(content, "base64url").toString());
    return expiresOn * 1000 > this.now() ? parts : [];
  }

  private signatureOf(content: string): string {
    return createHmac("sha256", this.secret).update(content).digest("base64url");
  }
}
