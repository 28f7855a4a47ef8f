/*
 * Defines the tabs of the main page and tells whether one may be entered. The table has an entry
 * for each Tab key, and the order of its entries is the order on screen. Labels, pages, locks and
 * counts are functions, so nothing is asked of the services until a caller wants the answer. A
 * lock may depend on the service's own switch, on the feature gate or on both.
 */
import type { ComponentChildren } from "preact";
import { services } from "../core/services";
import { Loc } from "../core/texts/loc";
import { KnownETs } from "../schema/knownTemplates";
import { HomePage } from "../screens/lobby/HomePage";
import { isFeatureOpen } from "../simulation/featureGate";
import { gameState } from "../simulation/gameState";
import type { IconName } from "../ui/icons";
import { lazy } from "./lazy";
import { openMatch, place, switchTab, type Tab } from "./navigation";

interface TabEntry {
  /** For those who can't see the icon. */
  label: () => string;
  icon: IconName;
  page: () => ComponentChildren;
  /**
   * Left out for a tab that has no lock, which isTabOpen takes as open.
   */
  isOpen?: () => boolean;
  /** How much waits there for the player. */
  count?: () => number;
}

/**
 * The imports stand inside functions, so loading this module doesn't load these pages. HomePage is
 * imported directly and is there from the start.
 */
const CollectionPage = lazy(() => import("../screens/collection/CollectionPage"), "CollectionPage");
const AchievementsPage = lazy(() => import("../screens/achievements/AchievementsPage"), "AchievementsPage");
const EventsPage = lazy(() => import("../screens/events/EventsPage"), "EventsPage");
const LeaguesPage = lazy(() => import("../screens/leagues/LeaguesPage"), "LeaguesPage");
const ShopPage = lazy(() => import("../screens/shop/ShopPage"), "ShopPage");

const openDuelJourney = () => {
  place.isDuelJourneyOpen.value = true;
};

/** A feature that the content doesn't know has a page that says so. */
const isOpenOrUnknown = (feature: number) =>
  !services.content.getTemplateById(feature) || isFeatureOpen(feature);

/** The main page's tabs from left to right. */
export const tabs: Record<Tab, TabEntry> = {
  home: {
    label: () => Loc.get("App", "buttontext_home"),
    icon: "home",
    page: () => <HomePage onNewGame={(opponent, matchId) => openMatch({ opponent, matchId })} />,
  },
  collection: {
    label: () => Loc.get("Collection", "page_title_collection"),
    icon: "dice",
    page: () => <CollectionPage onNavTo={switchTab} />,
    // ContentManager finds no template for an unknown id, which makes the feature count as open.
    // The same holds for every id before content is loaded.
    isOpen: () => isOpenOrUnknown(KnownETs.FeatureCosmetics),
    count: () => services.collectionLevel.getClaimableCount(gameState.player),
  },
  achievements: {
    label: () => Loc.get("Achievements", "page_title_achievements"),
    icon: "medal",
    page: () => <AchievementsPage />,
    isOpen: () => services.achievements.isFeatureUnlocked(),
    count: () => services.achievements.getAllClaimableCount(),
  },
  events: {
    label: () => Loc.get("Events", "page_title_events"),
    icon: "calendar",
    page: () => <EventsPage onNavigateToDuelJourney={openDuelJourney} />,
    // The service's switch comes first: when it is off, the tab stays closed even if the content
    // doesn't know the feature.
    isOpen: () => services.events.enabled && isOpenOrUnknown(KnownETs.FeatureEvents),
  },
  leagues: {
    label: () => Loc.get("Leagues", "page_title_leagues"),
    icon: "cup",
    page: () => <LeaguesPage />,
    isOpen: () => services.league.enabled && isOpenOrUnknown(KnownETs.FeatureLeagues),
  },
  shop: {
    label: () => Loc.get("Shop", "page_title_shop"),
    icon: "bag",
    page: () => <ShopPage />,
  },
};

/**
 * Only a missing isOpen falls back to true, for ?? lets an answer of false stand.
 */
export const isTabOpen = ({ isOpen }: TabEntry) => isOpen?.() ?? true;
