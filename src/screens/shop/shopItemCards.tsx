/*
 * Draws the card of a shop item in the layout that its view type asks for. `ShopItemRouter` looks
 * the type up in `cards` and hands its props on to the component it finds. The cards defined here
 * share small parts for praise, bonuses, grants and the buy button. They keep no purchase state: a
 * press passes the item to `onbuy`, and the buying happens outside.
 */
import type { ComponentType } from "preact";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { type Grant, GrantType, ShopItemViewType as View } from "../../schema/generated/game_pb";
import { Button } from "../../ui/Button";
import { Icon } from "../../ui/icons";
import { Badge, Ribbon } from "../../ui/marks";
import { RESOURCE_ICONS, resourceName } from "../../ui/resourceIcons";
import type { ShopItemVM } from "./catalogue";
import { useFitText } from "./fitText";
import { GemButton } from "./GemButton";
import { grantPicture, ShopBundleSlot } from "./ShopBundleSlot";
import { ShopCard, type ShopItemProps } from "./ShopCard";
import { ShopGemRvRow } from "./ShopGemRvRow";
import { ShopItemChests } from "./ShopItemChests";
import { ShopItemFreecash } from "./ShopItemFreecash";
import styles from "./shopItemCards.module.css";

const text = (key: string, values?: Record<string, number>) => Loc.get("Shop", key, values);

/**
 * A store price goes first, then a price in gems. An item with neither can't be bought, so its
 * button is disabled and has no handler.
 */
function BuyButton({ item, onbuy }: ShopItemProps) {
  const buy = () => onbuy(item);
  if (item.priceLabel) {
    return (
      <Button look="buy" size="small" onClick={buy}>
        {item.priceLabel}
      </Button>
    );
  }
  if (item.coinCost > 0) return <GemButton price={item.coinCost} onClick={buy} />;
  return (
    <Button size="small" disabled>
      {text("get_button")}
    </Button>
  );
}

function Praise({ item: { isMostPopular, isBestValue } }: { item: ShopItemVM }) {
  const words = [isMostPopular && text("popular"), isBestValue && text("best_value")].filter(Boolean);
  return words.length > 0 ? <Ribbon tone="brass">{words.join(" · ")}</Ribbon> : null;
}

const Bonus = ({ item: { bonusPercentage, valueMultiplier } }: { item: ShopItemVM }) => (
  <>
    {bonusPercentage > 0 && (
      <Badge tone="kelp">{text("shop_bonus_percentage", { percentage: bonusPercentage })}</Badge>
    )}
    {valueMultiplier > 1 && (
      <Badge tone="kelp">{text("shop_bonus_value", { multiplier: valueMultiplier })}</Badge>
    )}
  </>
);

/** Pictures below this size lie on a plate. */
const SMALL = 48;

/** The more there is, the larger its picture. */
function iconSize(amount: number): number {
  // Each bound belongs to the smaller size: 50 gives 32 pixels and 51 gives 48, 500 gives 64 and
  // 501 gives 82. Only amounts up to 50 come out below `SMALL` and get the plate.
  if (amount <= 50) return 32;
  if (amount <= 100) return 48;
  return amount <= 500 ? 64 : 82;
}

function ShopItemSingle({ item, onbuy }: ShopItemProps) {
  // Only the first grant is shown. An item without grants falls back to the gem picture and an
  // amount of 0, which hides the amount line.
  const [grant] = item.grants;
  const amount = grant?.grantAmount ?? 0;
  const size = iconSize(amount);
  const picture = grant ? grantPicture(grant) : RESOURCE_ICONS.gem;
  const label = `×${amount} ${resourceName(picture)}`;
  return (
    <ShopCard look="narrow" label={label} iapTemplateName={item.iapTemplateName}>
      <Praise item={item} />
      <div class={`${styles.picture} ${size < SMALL ? styles.plate : ""}`}>
        <img src={item.iconPath || picture} alt={resourceName(picture)} width={size} height={size} />
      </div>
      {amount > 0 && <b class={styles.amount}>×{amount}</b>}
      <Bonus item={item} />
      <BuyButton item={item} onbuy={onbuy} />
    </ShopCard>
  );
}

/** Counters are kept for the player, not given to them. */
const Slots = ({ grants, most }: { grants: Grant[]; most?: number }) => (
  <>
    {grants
      .filter(({ grantType }) => grantType !== GrantType.CounterGrant)
      .slice(0, most)
      .map((grant, index) => (
        <ShopBundleSlot key={index} grant={grant} />
      ))}
  </>
);

function ShopItemBundle({ item, onbuy }: ShopItemProps) {
  // Shrinks a long name pixel by pixel until it fits on two lines. At 18 pixels it stays, fitting
  // or not.
  const name = useFitText<HTMLHeadingElement>({ min: 18, maxLines: 2 }, item.name);
  // One such grant among several is enough to mark the whole bundle.
  const isAdFree = item.grants.some(({ grantType }) => grantType === GrantType.ExtendAdFreeGrant);
  return (
    <ShopCard look="line" label={item.name} adFree={isAdFree} iapTemplateName={item.iapTemplateName}>
      <Praise item={item} />
      <div>
        <h2 ref={name} class={styles.name}>
          {item.name}
        </h2>
        <Bonus item={item} />
        <div class={styles.list}>
          <Slots grants={item.grants} />
        </div>
      </div>
      <div class={styles.side}>
        {item.iconPath && <img src={item.iconPath} alt="" width={110} height={110} />}
        <BuyButton item={item} onbuy={onbuy} />
      </div>
    </ShopCard>
  );
}

/**
 * The three slots are counted after the counter grants are filtered out, so a counter doesn't take
 * up a place.
 */
const ShopItemThreeBundle = ({ item, onbuy }: ShopItemProps) => (
  <ShopCard label={item.name} iapTemplateName={item.iapTemplateName}>
    <Praise item={item} />
    <h2 class={styles.name}>{item.name}</h2>
    <div class={styles.row}>
      <Slots grants={item.grants} most={3} />
    </div>
    <BuyButton item={item} onbuy={onbuy} />
  </ShopCard>
);

/**
 * Without a store price this card has no button at all, where `BuyButton` alone would show one for
 * gems or a disabled one.
 */
const ShopItemRemoveAds = ({ item, onbuy }: ShopItemProps) => (
  <ShopCard look="line" label={item.name} adFree iapTemplateName={item.iapTemplateName}>
    <img src="/assets/shop/AdsFree.png" alt="" width={56} height={56} />
    <div>
      <h2>{item.name}</h2>
      <p>{text("remove_ads_desc")}</p>
    </div>
    {item.priceLabel && <BuyButton item={item} onbuy={onbuy} />}
  </ShopCard>
);

/**
 * Takes no `onbuy` and has no button, so the item can be seen here but not bought.
 */
const ShopItemSubscription = ({ item }: ShopItemProps) => (
  <ShopCard look="line">
    <Icon name="star" size={48} />
    <div>
      <h2>{item.name}</h2>
      <p>{Loc.get("App", "coming_soon")}</p>
    </div>
  </ShopCard>
);

const ShopItemFallback = ({ item, onbuy }: ShopItemProps) => (
  <ShopCard look="line" iapTemplateName={item.iapTemplateName}>
    <Praise item={item} />
    <div>
      <h2>{item.name}</h2>
      <p>{item.grants.map(describe).join(", ")}</p>
      <Bonus item={item} />
    </div>
    <BuyButton item={item} onbuy={onbuy} />
  </ShopCard>
);

/**
 * Falls back from the entity's name to the grant's own subject, and last to the bare number. An
 * amount of 5 with the name `e_resource_gold_bar` reads as "5x gold bar".
 */
function describe({ grantAmount, grantSubjectId, grantSubject }: Grant): string {
  const name = services.content.resolveEntityName(grantSubjectId) || grantSubject || String(grantSubjectId);
  return `${grantAmount}x ${name.replace("e_resource_", "").replaceAll("_", " ")}`;
}

const cards: Partial<Record<View, ComponentType<ShopItemProps>>> = {
  [View.SHOP_VIEW_SINGLE_ITEM]: ShopItemSingle,
  [View.SHOP_VIEW_BUNDLE]: ShopItemBundle,
  [View.SHOP_VIEW_THREE_ITEM_BUNDLE]: ShopItemThreeBundle,
  [View.SHOP_VIEW_CHEST]: ShopItemChests,
  [View.SHOP_VIEW_FREE_GEMS]: ShopGemRvRow,
  [View.SHOP_VIEW_FREECASH]: ShopItemFreecash,
  [View.SHOP_VIEW_SUBSCRIPTION_UPSELL]: ShopItemSubscription,
  [View.SHOP_VIEW_REMOVE_ADS]: ShopItemRemoveAds,
};

export function ShopItemRouter(props: ShopItemProps) {
  // The map is partial: a view type without an entry gets the fallback card, which lists the
  // grants as words and can still sell the item.
  const ItemCard = cards[props.item.viewType] ?? ShopItemFallback;
  return <ItemCard {...props} />;
}
