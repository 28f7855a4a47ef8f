export const clipboard = {
  /** Fails where the browser refuses. */
  write: async (text: string): Promise<void> => navigator.clipboard.writeText(text),
};
