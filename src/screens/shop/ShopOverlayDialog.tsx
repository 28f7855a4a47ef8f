/*
 * Puts the shop on a full-screen page that its owner opens and closes, with a sound for each. The
 * close button inside the shop calls the owner's function.
 */
import { useEffect, useRef } from "preact/hooks";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { FullScreenPage } from "../../ui/FullScreenPage";
import { playSfx } from "../../ui/pressFeedback";
import { ShopContent } from "./ShopContent";
import styles from "./ShopOverlayDialog.module.css";

interface ShopOverlayDialogProps {
  open: boolean;
  onclose: () => void;
}

/** The shop over a page that must not be left, such as a match. */
export function ShopOverlayDialog({ open, onclose }: ShopOverlayDialogProps) {
  // Starts as false, so a dialog that is first drawn closed makes no closing sound.
  const wasOpen = useRef(false);
  useEffect(() => {
    if (open !== wasOpen.current) playSfx(open ? SfxId.PopupOpen : SfxId.PopupClose);
    wasOpen.current = open;
  }, [open]);
  return (
    <FullScreenPage open={open} label={Loc.get("Shop", "page_title_shop")} class={styles.page}>
      <ShopContent onclose={onclose} />
    </FullScreenPage>
  );
}
