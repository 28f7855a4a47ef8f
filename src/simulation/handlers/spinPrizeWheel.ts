/*
 * Picks the index of the winning prize and reports it together with the list it points into;
 * nothing is added to the wallet here. The layout is built first, then the winner is chosen from
 * it, and the wheel's own spin counter goes up last. Since the index has meaning only for this
 * very layout, the event carries both.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import type { SpinPrizeWheelCommand } from "../../schema/generated/game_pb";
import { timestampToMs } from "../../schema/timestamp";
import { type CommandHandler, refuse } from "../commandHandler";
import { chooseWinningPrize, getPrizeWheelItems, type PrizeWheelLayout } from "../prizeWheel";

const MOST_DRAWS = 100;

/** Decides where the wheel stops. The screen gives the prize. */
export const spinPrizeWheel: CommandHandler<"spinPrizeWheel"> = (spin, { player, currentTime, header }) => {
  const { prizeWheelEtid } = spin;
  const wheel = services.content.getTemplateById(prizeWheelEtid)?.components.prizeWheel;
  if (!wheel) return refuse(`PrizeWheel component not found for etid=${prizeWheelEtid}`);
  // The command's own creation time is preferred, so the layout belongs to the moment of the spin
  // even if the command runs later.
  const time = header?.createdOn ? new Date(timestampToMs(header.createdOn)) : currentTime;
  const layout = getPrizeWheelItems(wheel, player, time);
  if (layout.items.length === 0) return refuse(`PrizeWheel etid=${prizeWheelEtid} has no prizes`);

  const spins = `${services.content.resolveEntityName(prizeWheelEtid) ?? `et_${prizeWheelEtid}`}_spins`;
  // The counter must be read before it is raised below, or no spin would ever count as the first.
  const prizeIndex = chooseWinner(spin, layout, player.getCounter(spins) === 0);
  player.incrementCounter(spins);
  Log.Info(`[spinPrizeWheelHandler] Prize wheel spin complete — winner index=${prizeIndex}`);
  return {
    modelEvents: [
      { ModelEventType: { case: "prizeWheelRewardGranted", value: { prizeIndex, prizes: layout.items } } },
    ],
  };
};

/**
 * A forced prize goes before the first-spin reward, and that before the weighted draw. A wish that
 * matches no item falls through to the next rule.
 */
function chooseWinner(
  { forcePrizeEtid, forcePrizeAmount, avoidPrizeEtid, avoidQty }: SpinPrizeWheelCommand,
  { items, firstRewardIndex }: PrizeWheelLayout,
  isFirstSpin: boolean,
): number {
  if (forcePrizeEtid !== 0) {
    const forced = items.findIndex(
      ({ grant }) => grant?.grantSubjectId === forcePrizeEtid && grant.grantAmount === forcePrizeAmount,
    );
    if (forced >= 0) return forced;
  }
  if (isFirstSpin) {
    const first =
      firstRewardIndex >= 0 ? firstRewardIndex : items.findIndex(({ firstSpinReward }) => firstSpinReward);
    if (first >= 0) return first;
  }
  // A prize is unwelcome if both its id and its amount are the avoided ones, or if it has no
  // grant.
  const isWelcome = (index: number) => {
    const { grant } = items[index]!;
    return grant && (grant.grantSubjectId !== avoidPrizeEtid || grant.grantAmount !== avoidQty);
  };
  let winner = chooseWinningPrize(items, fraction);
  // The draw above is number one, so at most 99 follow. After that the last result stands, even an
  // unwelcome one. An avoided id of 0 asks for no redraw.
  for (let draws = 1; avoidPrizeEtid !== 0 && draws < MOST_DRAWS && !isWelcome(winner); draws++) {
    winner = chooseWinningPrize(items, fraction);
  }
  return winner;
}

/**
 * Unlike the loot tables, this passes no stream name to the generator.
 */
const fraction = () => services.random.rollExclusive(1, 2 ** 31 - 1) / (2 ** 31 - 1);
