/*
 * Hands the experiment state of the command to the experiments service.
 */
import { services } from "../../core/services";
import type { CommandHandler } from "../commandHandler";

export const setExperimentOverrides: CommandHandler<"setExperimentOverrides"> = ({ newExperimentState }) => {
  services.experiments.setOverrides(newExperimentState);
};
