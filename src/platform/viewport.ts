/** Where things lie beside one another that otherwise lie below one another. Styles ask for `:global(.wide)`. */
const WIDE = "(orientation: landscape) and (min-width: 600px)";

/** Tells the styles whether the window is wide, whenever it changes. */
export function watchWindow(): void {
  const wide = matchMedia(WIDE);
  const tell = () => document.documentElement.classList.toggle("wide", wide.matches);
  wide.addEventListener("change", tell);
  tell();
}
