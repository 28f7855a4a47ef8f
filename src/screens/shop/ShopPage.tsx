/*
 * Shows the shop without a close button, as no onclose is given.
 */
import { ShopContent } from "./ShopContent";

export const ShopPage = () => <ShopContent />;
