import type { ComponentChildren } from "preact";
import { services } from "../core/services";
import { isFeatureOpen } from "../live/featureGate";
import { KnownETs } from "../schema/knownTemplates";
import type { IconName } from "../screens/common/icons";
import { HomePage } from "../screens/lobby/HomePage";
import { gameState } from "../simulation/gameState";
import { openMatch, place, switchTab, type Tab } from "./navigation";
import { findScreen } from "./screens";

interface TabEntry {
  label: string;
  icon: IconName;
  /** Missing while it isn't built. */
  page?: () => ComponentChildren;
  isOpen?: () => boolean;
  /** How much waits there for the player. */
  count?: () => number;
}

const CollectionPage = findScreen("CollectionPage");
const AchievementsPage = findScreen("AchievementsPage");
const EventsPage = findScreen("EventsPage");
const LeaguesPage = findScreen("LeaguesPage");
const ShopPage = findScreen("ShopPage");

const openDuelJourney = () => {
  place.isDuelJourneyOpen.value = true;
};

/** The main page's tabs from left to right. */
export const tabs: Record<Tab, TabEntry> = {
  home: {
    label: "Home",
    icon: "home",
    page: () => <HomePage onNewGame={(opponent, matchId) => openMatch({ opponent, matchId })} />,
  },
  collection: {
    label: "Collection",
    icon: "dice",
    page: CollectionPage && (() => <CollectionPage onNavTo={switchTab} />),
    isOpen: () => isFeatureOpen(KnownETs.FeatureCosmetics),
    count: () => services.collectionLevel.getClaimableCount(gameState.player),
  },
  achievements: {
    label: "Achievements",
    icon: "medal",
    page: AchievementsPage && (() => <AchievementsPage />),
    isOpen: () => services.achievements.isFeatureUnlocked(),
    count: () => services.achievements.getAllClaimableCount(),
  },
  events: {
    label: "Events",
    icon: "calendar",
    page: EventsPage && (() => <EventsPage onDuelJourney={openDuelJourney} />),
    isOpen: () => services.events.enabled && isFeatureOpen(KnownETs.FeatureEvents),
  },
  leagues: {
    label: "Leagues",
    icon: "cup",
    page: LeaguesPage && (() => <LeaguesPage />),
    isOpen: () => services.league.enabled && isFeatureOpen(KnownETs.FeatureLeagues),
  },
  shop: {
    label: "Shop",
    icon: "bag",
    page: ShopPage && (() => <ShopPage />),
  },
};

export const isTabOpen = ({ page, isOpen }: TabEntry) => Boolean(page) && (isOpen?.() ?? true);
