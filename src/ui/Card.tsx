import type { HTMLAttributes } from "preact";
import styles from "./Card.module.css";

interface CardProps extends HTMLAttributes<HTMLDivElement> {
  /** What its buttons are about, said before them to those who come there by keyboard. */
  label?: string;
}

/** A sheet of sailcloth on the sea: what lists are made of. Its `class` may change any of its looks. */
export const Card = ({ label, class: extraClass = "", ...attributes }: CardProps) => (
  <div
    {...(label && { role: "group", "aria-label": label })}
    {...attributes}
    class={`${styles.card} ${extraClass}`}
  />
);
