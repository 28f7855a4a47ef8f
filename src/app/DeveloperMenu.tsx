import { useEffect, useRef } from "preact/hooks";
import { services } from "../core/services";
import { isDeveloperMenuOpen } from "../live/dialogRequests";
import { lazy } from "./lazy";

const FINGERS = 5;

const DeveloperTools = lazy(() => import("../devtools/DeveloperTools"), "DeveloperTools");

/** Opens and closes by the backquote key or by five fingers, and is fetched when it first opens. */
export function DeveloperMenu() {
  const isWanted = useRef(false);
  isWanted.current ||= isDeveloperMenuOpen.value;
  useEffect(() => {
    const toggle = (event: Event) => {
      if (!isDeveloperBuild()) return;
      event.preventDefault();
      isDeveloperMenuOpen.value = !isDeveloperMenuOpen.value;
    };
    const onKey = (event: KeyboardEvent) => {
      if (event.key === "`") toggle(event);
    };
    // Fingers that come together are told once for each thing that they touch.
    const onTouch = (event: TouchEvent) => {
      const last = event.touches[FINGERS - 1];
      if (last && [...event.changedTouches].some(({ identifier }) => identifier === last.identifier)) {
        toggle(event);
      }
    };
    addEventListener("keydown", onKey);
    addEventListener("touchstart", onTouch, { passive: false });
    return () => {
      removeEventListener("keydown", onKey);
      removeEventListener("touchstart", onTouch);
    };
  }, []);
  return isWanted.current ? <DeveloperTools /> : null;
}

/** What isn't known yet may be a release. */
const isDeveloperBuild = () => services.gameConstants.initialized && !services.gameConstants.isReleaseBuild;
