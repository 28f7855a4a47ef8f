import { defineConfig } from "vitest/config";

// A release has secrets of its own, which its backend and the players' progress share.
Object.assign(process.env, {
  VITE_SOCIAL_SIGNING_CONSTANT: "0123456789abcdef0123456789abcdef",
  VITE_SAVE_PASS_PHRASE: "00112233445566778899aabbccddeeff",
  VITE_SAVE_SALT: "a-safe-harbor",
});

export default defineConfig({
  test: {
    include: ["e2e/phone/*.test.ts"],
    globalSetup: "e2e/phone/setup.ts",
    testTimeout: 120_000,
    hookTimeout: 60_000,
  },
});
