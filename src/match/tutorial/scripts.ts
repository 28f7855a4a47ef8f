import { Log } from "../../core/log";
import { services } from "../../core/services";
import { EntityTag, type UxScriptComponent, type UxScriptContext } from "../../schema/generated/game_pb";

export interface FtueScriptEntry {
  /** The template's name. */
  etid: string;
  script: UxScriptComponent;
}

/** Tags come by name or by number. */
function isAbstract(tags: readonly string[]): boolean {
  return tags.some((tag) => tag === "Abstract" || Number(tag) === EntityTag.EntityTag_Abstract);
}

/** The tutorial scripts of the content, in its order. */
export function readScripts(): FtueScriptEntry[] {
  const templates = services.content.getTemplatesByTag("UXScript");
  Log.Info(`[FtueManager] found ${templates.length} UXScript templates`);
  return templates.flatMap(({ entityTemplateId: etid, components: { uxscript: script }, tags }) =>
    !script || (isAbstract(tags) && script.states.length === 0) ? [] : { etid, script },
  );
}

export function startsIn({ script }: FtueScriptEntry, context: UxScriptContext, modifier: number): boolean {
  return script.contexts.some((each) => each.context === context && each.contextModifierInt === modifier);
}

export const completionFlag = (scriptEtid: string) => `ftue_complete_${scriptEtid}`;

/** The player's very first match has less to read and to press. */
export const isWelcoming = () => services.ftue.isRunning("e_ftue_korvane_welcome");
