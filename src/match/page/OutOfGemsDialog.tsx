import type { Signal } from "@preact/signals";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../screens/common/Button";
import { Dialog } from "../../screens/common/Dialog";
import { RewardCell } from "../../screens/common/Reward";
import { RESOURCE_ICONS } from "../../screens/common/resourceIcons";

export const OutOfGemsDialog = ({ open }: { open: Signal<boolean> }) => (
  <Dialog
    open={open}
    title={Loc.get("Shop", "out_of_gems_title")}
    analyticsName="out_of_coins"
    footer={
      <Button look="primary" wide onClick={() => (open.value = false)}>
        {Loc.get("App", "buttontext_ok")}
      </Button>
    }
  >
    <RewardCell icon={RESOURCE_ICONS.gem} size={80} />
    <p>{Loc.get("Shop", "out_of_gems_body")}</p>
  </Dialog>
);
