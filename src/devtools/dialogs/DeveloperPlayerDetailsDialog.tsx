/*
 * Shows who the player is, the app version, the time played and when the game was last saved
 * locally and remotely.
 */
import { services } from "../../core/services";
import { gameState } from "../../simulation/gameState";
import { Dialog } from "../../ui/Dialog";
import { gameNow } from "../../ui/gameClock";
import { Fact, Facts, formatUnits, type ToolProps } from "../kit";

export function DeveloperPlayerDetailsDialog({ open }: ToolProps) {
  // Subscribes to the clock; the values below are plain fields and would otherwise not advance
  // while the dialog is open.
  gameNow.value;
  const { environment, simulation } = services;
  const { player } = gameState;
  return (
    <Dialog open={open} title="Player Details">
      <Facts>
        <Fact label="Player ID">{player.id}</Fact>
        <Fact label="App Version">{environment.version}</Fact>
        <Fact label="Total Time Played">{formatUnits(player.sessionSeconds, "s")}</Fact>
        <Fact label="Last Local Save">{timeOfDay(simulation.lastLocalSaveTime)}</Fact>
        <Fact label="Last Remote Save">{timeOfDay(simulation.lastRemoteSaveTime)}</Fact>
      </Facts>
    </Dialog>
  );
}

/**
 * Zero stands for no save yet. Formatted as a date, it would show a believable but false time of
 * day.
 */
const timeOfDay = (ms: number) => (ms === 0 ? "Never" : new Date(ms).toLocaleTimeString());
