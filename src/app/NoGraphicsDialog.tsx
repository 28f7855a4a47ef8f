import { useSignal } from "@preact/signals";
import { Loc } from "../core/texts/loc";
import { appState } from "../platform/appState";
import { graphics } from "../platform/graphics";
import { Button } from "../ui/Button";
import { Dialog } from "../ui/Dialog";
import { place } from "./navigation";

/** Where no match can be drawn: newcomers hear it at once, all others in place of a match. The lobby is open to both. */
export function NoGraphicsDialog({ isNew }: { isNew: boolean }) {
  const isKnown = useSignal(false);
  const isMatchOpen = place.match.value !== null;
  const close = () => {
    isKnown.value = true;
    place.match.value = null;
  };
  return (
    <Dialog
      open={graphics.areMissing.value && (isMatchOpen || (isNew && !isKnown.value))}
      title={Loc.get("App", "no_graphics_title")}
      onclose={close}
      footer={
        <Button look="primary" onClick={() => appState.restart()}>
          {Loc.get("System", "broken_reload")}
        </Button>
      }
    >
      <p>{Loc.get("App", "no_graphics_body")}</p>
    </Dialog>
  );
}
