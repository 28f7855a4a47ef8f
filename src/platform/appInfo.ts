export const appInfo = {
  /** The package id under which the phone knows the app. */
  packageId: async (): Promise<string> => (await (await import("@capacitor/app")).App.getInfo()).id,
};
