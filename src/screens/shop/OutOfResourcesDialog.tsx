/*
 * Tells the player that a resource has run out and offers the way to the shop. Whoever holds the
 * signal opens the dialog by setting it to true, and both buttons set it back to false.
 */
import type { Signal } from "@preact/signals";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";

interface OutOfResourcesDialogProps {
  open: Signal<boolean>;
  /** In the player's language, for more than one. */
  resourceName: string;
  onGoToShop: () => void;
}

export function OutOfResourcesDialog({ open, resourceName, onGoToShop }: OutOfResourcesDialogProps) {
  const close = () => {
    open.value = false;
  };
  return (
    <Dialog
      open={open}
      title={Loc.get("Shop", "out_of_resource_title", { resourceName })}
      analyticsName="out_of_resources"
      footer={
        <>
          <Button look="cancel" onClick={close}>
            {Loc.get("Shop", "no_thanks")}
          </Button>
          <Button
            look="primary"
            onClick={() => {
              // Closes first, so that the dialog is already on its way out when the caller acts,
              // for instance by scrolling to the gem packs.
              close();
              onGoToShop();
            }}
          >
            {Loc.get("Shop", "go_to_shop")}
          </Button>
        </>
      }
    >
      <p>{Loc.get("Shop", "out_of_resource_body", { resourceName })}</p>
    </Dialog>
  );
}
