import { services } from "../core/services";
import type { Grant } from "../schema/generated/game_pb";
import { KnownETs } from "../schema/knownTemplates";

/** What these cost in gems, on the shop's cards as at its till; 0 when none of them can be had for gems. */
export function gemPrice(contents: readonly Grant[]): number {
  let price = 0;
  for (const { grantSubjectId, grantAmount } of contents) {
    const conversion = services.content
      .getTemplateById(grantSubjectId)
      ?.components.resource?.conversionOptions.find(
        ({ entityTemplateId }) => entityTemplateId === KnownETs.PremiumCurrency,
      );
    if (!conversion) continue;
    price += Math.max(Math.floor(conversion.conversionMultiplier * grantAmount), conversion.conversionFloor);
  }
  return price;
}
