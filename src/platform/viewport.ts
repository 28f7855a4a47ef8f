/** Less and the boards find no place between scores and dice. */
const LEAST_HEIGHT = 680;

/** A phone that lies on its side draws the page smaller, so that all of it stays on the screen. */
export function fitPageToPhone(): void {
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
