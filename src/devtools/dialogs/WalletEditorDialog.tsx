/*
 * Lists the named templates that the content has, with the player's balance and buttons to empty
 * or change it. A press does not touch the player here but puts a command into the simulation's
 * queue. Reading the signal of player changes makes the dialog draw again with new balances once a
 * change is announced.
 */
import { services } from "../../core/services";
import { ET_NAME_TO_ID } from "../../schema/knownTemplates";
import { createAdminGrantResourceCommand, createAdminSetResourceCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { playerChanges } from "../../simulation/playerChanges";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import type { ToolProps } from "../kit";
import styles from "./WalletEditorDialog.module.css";

/**
 * Taking away is a grant of -1. Only positive steps need a sign added to their label, as -1 brings
 * its own.
 */
const steps = [-1, +1, +100];

/** Everything that code knows by name and content has. What is no resource has no balance either. */
export function WalletEditorDialog({ open }: ToolProps) {
  playerChanges.value;
  const { content, simulation } = services;
  const rows = Object.entries(ET_NAME_TO_ID).flatMap(([name, etid]) => {
    const template = content.getTemplateByName(name);
    // An empty array makes flatMap drop the entry, so names without a template and abstract
    // templates get no row.
    if (!template || template.tags.includes("Abstract")) return [];
    // Others keep their row, but with a fixed 0 and disabled buttons, so neither a balance lookup
    // nor a command is made for them.
    return { name, etid, isResource: template.components.resource !== undefined };
  });
  return (
    <Dialog open={open} title="Wallet Editor">
      <ul class={styles.rows}>
        {rows.map(({ name, etid, isResource }) => (
          <li key={etid} aria-label={name}>
            <div class={styles.balance}>
              {name.replace("e_resource_", "").replaceAll("_", " ")}
              <b>{(isResource ? gameState.player.getResourceValueWithExpiring(etid) : 0).toLocaleString()}</b>
            </div>
            <div class={styles.buttons}>
              <Button
                size="small"
                disabled={!isResource}
                onClick={() => void simulation.enqueue(createAdminSetResourceCommand(etid, 0))}
              >
                0
              </Button>
              {steps.map((step) => (
                <Button
                  key={step}
                  size="small"
                  disabled={!isResource}
                  onClick={() => void simulation.enqueue(createAdminGrantResourceCommand(etid, step))}
                >
                  {step > 0 ? `+${step}` : step}
                </Button>
              ))}
            </div>
          </li>
        ))}
      </ul>
    </Dialog>
  );
}
