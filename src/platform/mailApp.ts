/** The player's own mail program, in which they find a letter begun. */
export const mailApp = {
  open(address: string, subject: string, body: string): void {
    location.href = `mailto:${address}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
  },
};
