/** Where things lie beside one another that otherwise lie below one another. Styles ask for `:global(.wide)`. */
const WIDE = "(orientation: landscape) and (min-width: 600px)";

/** Less and a match finds no place for all that stands beside its boards. */
const LEAST_HEIGHT = 375;

/** Tells the styles whether the window is wide, whenever it changes. */
export function watchWindow(): void {
  fitPageToPhone();
  const wide = matchMedia(WIDE);
  const tell = () => document.documentElement.classList.toggle("wide", wide.matches);
  wide.addEventListener("change", tell);
  tell();
}

/** A small phone that lies on its side draws the page smaller, so that all of it stays on the screen. */
function fitPageToPhone(): void {
  const viewport = document.querySelector<HTMLMetaElement>("meta[name=viewport]");
  const { orientation } = screen;
  if (!viewport || !orientation) return;
  const upright = viewport.content;
  const adapt = () => {
    const [height, width] = [screen.width, screen.height].sort((a, b) => a - b) as [number, number];
    const isTooLow = orientation.type.startsWith("landscape") && height < LEAST_HEIGHT;
    const pageWidth = Math.round((LEAST_HEIGHT * width) / height);
    viewport.content = isTooLow ? `width=${pageWidth}, viewport-fit=cover` : upright;
  };
  orientation.addEventListener("change", adapt);
  adapt();
}
