/*
 * Shows the player's level bar, the goals and tasks of the day and the lasting achievements, or a
 * notice while the feature is locked. The view models are rebuilt from services.achievements at
 * each render, and signals for player changes and refreshed groups cause those renders. Every
 * claim on the page goes through one useClaim, which drives the level bar and says where a flight
 * of icons starts. On opening, the groups are refreshed before the page scrolls to the first
 * waiting reward.
 */
import { useSignal } from "@preact/signals";
import { useEffect, useRef } from "preact/hooks";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { Stats, StatsAction } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { playerChanges } from "../../simulation/playerChanges";
import type { AchievementGroupInfo } from "../../simulation/progression/achievementRecords";
import { LevelBadge } from "../../ui/levelBadges";
import { EmptyState, PageHeader, ScrollingPage } from "../../ui/Page";
import { ProgressBar } from "../../ui/ProgressBar";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";
import { useSlidingRows } from "../../ui/useSlidingRows";
import { XpDooberFlight } from "../../ui/XpDooberFlight";
import { AchievementRow } from "./AchievementRow";
import styles from "./AchievementsPage.module.css";
import { buildAchievementVM, formatAmount, sortAchievementVMs } from "./achievementVM";
import { DailyGoalsSection, DailyTasksSection } from "./DailySections";
import { FLIGHT, useClaim } from "./useClaim";
import { useXpBar, type XpBar } from "./useXpBar";

const text = (key: string) => Loc.get("Achievements", key);

/** Groups of up to so many achievements are the goals of the day. */
const MOST_GOALS = 2;
/**
 * Also sets the wait before scrolling in showFirstClaim, so both follow when it changes.
 */
const SLIDE_MS = 400;

/** What the player can achieve today and for good. */
export function AchievementsPage() {
  // The open page is a component of its own, so its refresh, listener and other hooks don't run
  // while the feature is locked.
  const isOpen = services.achievements.isFeatureUnlocked();
  useEffect(() => Stats.Count(StatsAction.achievements_view_screen), []);
  return isOpen ? (
    <Achievements />
  ) : (
    <ScrollingPage head={<PageHeader title={text("page_title_achievements")} />}>
      <EmptyState>{Loc.get("App", "coming_soon_exclamation")}</EmptyState>
    </ScrollingPage>
  );
}

function Achievements() {
  // Reading the signal subscribes the component to it. Without this line the lists below would
  // keep their old state after a claim.
  playerChanges.value;
  // The number itself means nothing; raising it forces a render when a refresh changes the groups.
  const clockChanges = useSignal(0);
  clockChanges.value;
  useEffect(() => {
    // The refresh comes first, so that the daily sections can be on the page before a claim button
    // is looked for. list is declared further down, but effects run after the render, when it is
    // set.
    services.achievements.refreshGroups().then(() => showFirstClaim(list.current));
    const follow = () => clockChanges.value++;
    addEventListener("__achievementsRefreshed", follow);
    // Needs the same function object that was added, or the listener would outlive the page.
    return () => removeEventListener("__achievementsRefreshed", follow);
  }, []);

  const xpBar = useXpBar();
  const bar = useRef<HTMLDivElement>(null);
  // Shared by goals, tasks and regular rows, so a claim still running in one section also holds
  // back a press in another.
  const { claim, flightFrom } = useClaim(xpBar);
  const list = useSlidingRows<HTMLDivElement>(SLIDE_MS);

  const { goals, goalsEnd, taskGroups } = readDailyGroups();
  const hasDaily = goals.length > 0 || taskGroups.length > 0;
  const regular = sortAchievementVMs(
    services.achievements.getActiveRegularAchievements().map(buildAchievementVM),
  );
  return (
    <ScrollingPage
      head={
        <>
          <PageHeader title={text("page_title_achievements")} />
          <div ref={bar} class={styles.bar}>
            <PlayerXpBar reading={xpBar.reading} />
          </div>
        </>
      }
    >
      <div class={styles.daily}>
        <DailyGoalsSection goals={goals} cycleEnd={goalsEnd} onClaim={claim} />
        {taskGroups.map((group) => (
          <DailyTasksSection key={group.etid} group={group} onClaim={claim} />
        ))}
      </div>
      {hasDaily && regular.length > 0 && <h2 class={styles.divider}>{text("regular_header")}</h2>}
      {!hasDaily && regular.length === 0 && <EmptyState>{text("no_achievements")}</EmptyState>}
      <div ref={list} class={styles.list}>
        {regular.map((vm) => (
          <AchievementRow key={vm.etid} vm={vm} onClaim={claim} />
        ))}
      </div>
      {flightFrom &&
        Array.from({ length: FLIGHT.icons }, (_, index) => (
          <XpDooberFlight
            key={index}
            from={flightFrom}
            to={bar.current!.getBoundingClientRect()}
            delay={index * FLIGHT.between}
            duration={FLIGHT.duration}
            onDone={() => {}}
          />
        ))}
    </ScrollingPage>
  );
}

/** It may lie far below the goals of the day, for which the rows make place first. */
async function showFirstClaim(list: Element | null): Promise<void> {
  // 400 + 100 = 500 milliseconds: scrolling earlier would aim at a place from which the rows are
  // still moving.
  await pause(SLIDE_MS + 100);
  // Who is told of the daily tasks is to see them.
  if (services.ftue.isRunning("e_ftue_tasks_intro")) return;
  // The search starts at the parent because the daily sections are siblings of the list. They
  // stand before it, so a daily reward is found first.
  const claim = list?.parentElement?.querySelector("[data-claim]");
  claim?.scrollIntoView({ block: "center", behavior: "smooth" });
}

/** What is dealt out now. The goals of all groups stand together. */
function readDailyGroups() {
  // Drops groups whose requirements aren't met and those without active achievements, so no
  // section is drawn empty.
  const { achievements } = services;
  const groups = achievements
    .getAllGroups()
    .filter(
      ({ etid }) =>
        achievements.areGroupRequirementsMet(etid) &&
        achievements.getActiveGroupAchievements(etid).length > 0,
    );
  // Goes by the configured size, not by how many are dealt out: a group of 2 is goals, a group of
  // 3 a task list.
  const isGoals = ({ component }: AchievementGroupInfo) => component.numAchievements <= MOST_GOALS;
  const goalGroups = groups.filter(isGoals);
  // A group without an end adds nothing. The goals share one timer, which takes the earliest end;
  // with no ends at all, Math.min would give Infinity, so goalsEnd stays undefined and no timer
  // appears.
  const ends = goalGroups.flatMap(({ etid }) => achievements.getGroupCycleEndTime(etid)?.getTime() ?? []);
  return {
    goals: goalGroups.flatMap(({ etid }) =>
      achievements.getActiveGroupAchievements(etid).map(buildAchievementVM),
    ),
    goalsEnd: ends.length > 0 ? Math.min(...ends) : undefined,
    taskGroups: groups.filter((group) => !isGoals(group)),
  };
}

/**
 * A threshold of 0 means there is no next level: the bar is then drawn full, as 1 of 1, and
 * labelled "MAX". With 90 experience and a threshold of 100 it reads "90/100".
 */
const PlayerXpBar = ({ reading: { level, xp, threshold, still } }: { reading: XpBar["reading"] }) => (
  <>
    <LevelBadge level={level} />
    <ProgressBar
      of={Loc.get("PlatformGame", "level_label", { levelNum: level })}
      value={threshold > 0 ? xp : 1}
      max={threshold || 1}
      label={threshold > 0 ? `${formatAmount(xp)}/${formatAmount(threshold)}` : "MAX"}
      color="dusk"
      still={still}
    />
    <img src={RESOURCE_ICONS.xp} alt="" width={32} height={32} />
  </>
);
