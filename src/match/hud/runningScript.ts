import { services } from "../../core/services";

/** The tutorial script that leads the player now. */
function runningScript(): string | undefined {
  const driver = services.ftue.activeDriver;
  return driver?.isActive ? driver.scriptEtid : undefined;
}

/** The player's very first match has less to read and to press. */
export const isWelcoming = () => runningScript() === "e_ftue_korvane_welcome";
