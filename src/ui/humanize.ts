/** "gem_pack_small" becomes "Gem Pack Small". */
export const humanize = (id: string) =>
  id.replaceAll("_", " ").replace(/\b[a-z]/g, (letter) => letter.toUpperCase());
