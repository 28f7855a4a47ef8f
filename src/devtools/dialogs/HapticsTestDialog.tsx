/*
 * Offers a button for each kind of haptic feedback and reports the last one fired. The whole
 * dialog is drawn from one table: its groups become sections, its entries buttons, and a click
 * passes the haptics manager to the entry's function. A new kind of feedback needs only a new
 * entry there.
 */
import { useSignal } from "@preact/signals";
import { services } from "../../core/services";
import { type HapticsManager, ImpactStyle, NotificationType } from "../../core/sound/hapticsManager";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { Buttons, Output, Section, type ToolProps } from "../kit";

/**
 * The first text labels the button and is its key, so it must be unique within a group. The second
 * is the longer name that appears in the status.
 */
type Feedback = [button: string, name: string, give: (haptics: HapticsManager) => void];

const feedbacks: Record<string, Feedback[]> = {
  Impact: [
    ["Light", "Impact Light", (haptics) => haptics.impact(ImpactStyle.Light)],
    ["Medium", "Impact Medium", (haptics) => haptics.impact(ImpactStyle.Medium)],
    ["Heavy", "Impact Heavy", (haptics) => haptics.impact(ImpactStyle.Heavy)],
  ],
  Notification: [
    ["Success", "Notify Success", (haptics) => haptics.notification(NotificationType.Success)],
    ["Warning", "Notify Warning", (haptics) => haptics.notification(NotificationType.Warning)],
    ["Error", "Notify Error", (haptics) => haptics.notification(NotificationType.Error)],
  ],
  Other: [
    ["Vibrate", "Vibrate 300ms", (haptics) => haptics.vibrate(300)],
    [
      "Selection",
      "Selection",
      (haptics) => {
        // A selection takes three calls in this order: it is begun, changed once and ended.
        haptics.selectionStart();
        haptics.selectionChanged();
        haptics.selectionEnd();
      },
    ],
  ],
};

export function HapticsTestDialog({ open }: ToolProps) {
  const { haptics } = services;
  // Merely the starting text. On the web the buttons still work, and the first click replaces the
  // notice.
  const status = useSignal(haptics.isNative ? "Ready" : "Web — haptics unavailable");
  return (
    <Dialog open={open} title="Haptics Test">
      <Output>{status}</Output>
      {Object.entries(feedbacks).map(([group, members]) => (
        <Section key={group} title={group}>
          <Buttons width="5rem">
            {members.map(([label, name, give]) => (
              <Button
                key={label}
                size="small"
                onClick={() => {
                  give(haptics);
                  // Says that the call was made, not that the device was felt to move: `give`
                  // returns nothing to wait for. If it throws, the earlier status stays.
                  status.value = `Fired: ${name}`;
                }}
              >
                {label}
              </Button>
            ))}
          </Buttons>
        </Section>
      ))}
    </Dialog>
  );
}
