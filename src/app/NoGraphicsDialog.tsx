import { Loc } from "../core/texts/loc";
import { appState } from "../platform/appState";
import { hasNoGraphics } from "../screens/lobby/startMatch";
import { Button } from "../ui/Button";
import { Dialog } from "../ui/Dialog";

/** In place of a match that can't be drawn. The lobby is open all the same. */
export const NoGraphicsDialog = () => (
  <Dialog
    open={hasNoGraphics}
    title={Loc.get("App", "no_graphics_title")}
    footer={
      <Button look="primary" onClick={() => appState.restart()}>
        {Loc.get("System", "broken_reload")}
      </Button>
    }
  >
    <p>{Loc.get("App", "no_graphics_body")}</p>
  </Dialog>
);
