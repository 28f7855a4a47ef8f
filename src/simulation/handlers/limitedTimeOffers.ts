/*
 * Starts and finishes limited-time offers, kept in player.proto.ltoState by template id. Starting
 * writes a fresh state with an expiry; completing marks it finished and, after a purchase, counts
 * it. The purchase count outlives a restart, because starting copies it into the new state.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { LTOStateSchema } from "../../schema/generated/game_pb";
import { timestampFromMs } from "../../schema/timestamp";
import { type CommandHandler, refuse } from "../commandHandler";
import { timeUntilWeekday } from "../weekdays";

export const startLto: CommandHandler<"startLto"> = (
  { ltoEntityTemplateId: id },
  { player, currentTime },
) => {
  if (id === 0) return refuse("LTO entity template ID is required");
  const template = services.content.getTemplateById(id);
  if (!template) return refuse(`LTO template not found: ${id}`);
  const { lto } = template.components;
  if (!lto) return refuse(`Template ${id} has no LTO component`);
  const { durationSeconds, endTimeDayOfWeek } = lto;
  // An end on a weekday takes precedence over durationSeconds, which counts only when
  // timeUntilWeekday returns null or undefined.
  const lasts = timeUntilWeekday(endTimeDayOfWeek, currentTime) ?? durationSeconds * 1000;
  if (lasts <= 0) return refuse(`LTO ${id} has invalid duration: ${durationSeconds}`);

  const completionCount = player.proto.ltoState[id]?.completionCount ?? 0;
  // Apart from the count, nothing of an earlier run is kept: markedFinished and lastCompletedOn go
  // back to their defaults.
  player.proto.ltoState[id] = create(LTOStateSchema, {
    entityTemplateId: id,
    expiresOn: timestampFromMs(currentTime.getTime() + lasts),
    completionCount,
  });
  const name = template.entityTemplateId;
  // Follows purchases, not starts: an offer started twice without a purchase keeps the value 1.
  player.setFlag(`${name}_offered`, completionCount + 1);
  Log.Info(`[StartLTO] Started LTO etid=${id} (${name}) expires in ${Math.round(lasts / 1000)}s`);
};

/** The offer is over, bought or not. */
export const completeLto: CommandHandler<"completeLto"> = (
  { ltoEntityTemplateId: id, didPurchase },
  { player, currentTime },
) => {
  if (id === 0) return refuse("LTO entity template ID is required");
  const offer = player.proto.ltoState[id];
  if (!offer) return refuse(`No LTO state found for etid=${id}`);
  if (didPurchase) {
    offer.currentIsCompleted = true;
    offer.completionCount++;
    offer.lastCompletedOn = timestampFromMs(currentTime.getTime());
  }
  offer.markedFinished = true;
  Log.Info(`[MarkLTOComplete] etid=${id} didPurchase=${didPurchase} count=${offer.completionCount}`);
};
