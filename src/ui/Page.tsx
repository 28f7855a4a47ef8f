import type { ComponentChildren } from "preact";
import { useEffect, useRef } from "preact/hooks";
import { Loc } from "../core/texts/loc";
import { Button } from "./Button";
import { Captain } from "./Captain";
import { Icon } from "./icons";
import { isPlayedByKey } from "./lastPress";
import styles from "./Page.module.css";
import { ScrollArea } from "./ScrollArea";

interface PageHeaderProps {
  title: string;
  left?: ComponentChildren;
  right?: ComponentChildren;
}

/** The title between what stands left and right of it, a back and a help button for example. */
export const PageHeader = ({ title, left, right }: PageHeaderProps) => (
  <header class={styles.header}>
    <div>{left}</div>
    <PageTitle class={title.length > 14 ? styles.long : ""}>{title}</PageTitle>
    <div>{right}</div>
  </header>
);

/** Takes the keyboard when the button that led here has gone, so that screen readers say where the player is. */
export function PageTitle(props: { class: string | undefined; children: string }) {
  const ref = useRef<HTMLHeadingElement>(null);
  useEffect(() => {
    if (isPlayedByKey() && document.activeElement === document.body) {
      ref.current!.focus({ preventScroll: true });
    }
  }, []);
  return <h1 ref={ref} tabIndex={-1} {...props} />;
}

const HeaderButton = (props: { label: string; icon: "Back" | "Help"; onClick: () => unknown }) => (
  <Button
    look="icon"
    aria-label={props.label}
    data-back={props.icon === "Back" || undefined}
    onClick={props.onClick}
  >
    <img src={`/assets/common/${props.icon}Icon.svg`} alt="" width={22} height={22} />
  </Button>
);

export const BackButton = ({ onClick }: { onClick: () => unknown }) => (
  <HeaderButton label={Loc.get("Events", "event_back_button")} icon="Back" onClick={onClick} />
);

export const HelpButton = ({ onClick }: { onClick: () => unknown }) => (
  <HeaderButton label={Loc.get("App", "buttontext_help")} icon="Help" onClick={onClick} />
);

interface CloseButtonProps {
  disabled?: boolean;
  onClick: () => unknown;
}

/** For what lies over a page. */
export const CloseButton = (props: CloseButtonProps) => (
  <Button look="icon" aria-label={Loc.get("App", "buttontext_close")} data-back {...props}>
    <Icon name="cross" />
  </Button>
);

interface ScrollingPageProps {
  /** Stays while the rest scrolls. */
  head: ComponentChildren;
  children: ComponentChildren;
}

export const ScrollingPage = ({ head, children }: ScrollingPageProps) => (
  <div class={styles.page}>
    {head}
    <ScrollArea class={styles.content}>{children}</ScrollArea>
  </div>
);

/** For a page without anything to show yet: the narrator says why. */
export const EmptyState = ({ children }: { children: ComponentChildren }) => (
  <div class={styles.empty}>
    <Captain size={140} />
    <p>{children}</p>
  </div>
);
