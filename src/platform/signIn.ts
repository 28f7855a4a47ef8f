import { registerPlugin } from "@capacitor/core";
import { device } from "./device";

interface AppleSignInPlugin {
  authorize(options: Record<"clientId" | "scopes" | "redirectURI" | "nonce" | "state", string>): Promise<{
    response: { identityToken: string };
  }>;
}

/** The phone's side is `@capacitor-community/apple-sign-in`; browsers have none. */
const apple = registerPlugin<AppleSignInPlugin>("SignInWithApple");

export interface FacebookSession {
  token: string;
  userId: string;
}

/** The sign-in sheets of others. A player who closes one makes the call fail, or its answer empty. */
export const signIn = {
  /** Answers with an identity token. */
  async apple(clientId: string): Promise<string> {
    const options = { clientId, scopes: "name email", redirectURI: "", nonce: "", state: "" };
    return (await apple.authorize(options)).response.identityToken;
  },

  async facebook(appId: string): Promise<FacebookSession | null> {
    const { FacebookLogin } = await import("@capacitor-community/facebook-login");
    if (!device.isNative) await FacebookLogin.initialize({ appId });
    let { accessToken } = await FacebookLogin.login({ permissions: ["public_profile", "email"] });
    // In browsers the answer doesn't say who signed in.
    if (accessToken && !accessToken.userId) {
      accessToken = (await FacebookLogin.getCurrentAccessToken()).accessToken;
    }
    return accessToken?.userId ? { token: accessToken.token, userId: accessToken.userId } : null;
  },
};
