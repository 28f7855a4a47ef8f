import { useEffect, useState } from "preact/hooks";

const DELAY_MS = 1500;

/** The cross comes when the player has had time to see what it closes. A tap beside the dialog closes it at once. */
export function useLateCloseButton(open: boolean): boolean {
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    setShown(false);
    if (!open) return;
    const timer = setTimeout(() => setShown(true), DELAY_MS);
    return () => clearTimeout(timer);
  }, [open]);
  return isShown;
}
