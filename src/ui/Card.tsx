import type { HTMLAttributes } from "preact";
import styles from "./Card.module.css";

/** A sheet of sailcloth on the sea: what lists are made of. Its `class` may change any of its looks. */
export const Card = ({ class: extraClass = "", ...attributes }: HTMLAttributes<HTMLDivElement>) => (
  <div {...attributes} class={`${styles.card} ${extraClass}`} />
);
