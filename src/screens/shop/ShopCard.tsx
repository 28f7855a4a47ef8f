import type { ComponentChildren } from "preact";
import { Card } from "../../ui/Card";
import type { ShopItemVM } from "./catalogue";
import styles from "./ShopCard.module.css";

export interface ShopItemProps {
  item: ShopItemVM;
  onbuy: (item: ShopItemVM) => unknown;
}

interface ShopCardProps {
  /** What it sells. */
  label?: string;
  /** What it holds stands one below the other, or side by side. Narrow cards share a row. */
  look?: "narrow" | "column" | "line";
  /** For what spares the player ads. */
  adFree?: boolean;
  iapTemplateName?: string;
  children: ComponentChildren;
}

export const ShopCard = ({ label, look = "column", adFree, iapTemplateName, children }: ShopCardProps) => (
  <Card
    label={label}
    class={`${styles.card} ${styles[look]} ${adFree ? styles.adFree : ""}`}
    data-iap-template={iapTemplateName || undefined}
  >
    {children}
  </Card>
);
