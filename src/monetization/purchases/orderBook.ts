import { StatsProp } from "../../core/stats/stats";
import type { IapProduct } from "./iapManager";

export interface IapOrder {
  product: IapProduct;
  /** Where the player gave it. */
  trigger: string;
}

/** What the player has ordered in this run and not received yet. */
export class OrderBook {
  private readonly open = new Map<string, IapOrder>();
  /** All that is for sale, whether or not the store is there. */
  catalogue: IapProduct[] = [];

  place(order: IapOrder): void {
    this.open.set(order.product.nativeProductId, order);
  }

  /** A newer order of the same thing stays. */
  remove(order: IapOrder): void {
    const { nativeProductId } = order.product;
    if (this.open.get(nativeProductId) === order) this.open.delete(nativeProductId);
  }

  /** The store may deliver what was ordered in an earlier run. */
  find(nativeProductId: string): IapOrder | undefined {
    const product = this.catalogue.find((candidate) => candidate.nativeProductId === nativeProductId);
    return this.open.get(nativeProductId) ?? (product && { product, trigger: "purchase" });
  }
}

/** How analytics know an order. */
export const describeOrder = ({ product, trigger }: IapOrder) => ({
  [StatsProp.entity_template_name]: product.templateName,
  [StatsProp.trigger]: trigger,
  [StatsProp.msrp]: product.msrpPennies / 100,
  [StatsProp.product_id]: product.nativeProductId,
  [StatsProp.local_price]: product.localizedPrice,
  [StatsProp.local_currency]: product.localCurrency,
});
