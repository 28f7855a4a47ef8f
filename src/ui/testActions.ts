import { act } from "@testing-library/preact";

/** For tests of screens: does it, with all that follows at once. */
export const after = (action: () => unknown) =>
  act(async () => {
    action();
    await new Promise((resolve) => setImmediate(resolve));
  });
