/*
 * Runs league actions for testing: filling with bots, ending the season, moving between tiers,
 * adding points and refreshing. Each button starts one asynchronous action, and all of them go
 * through `attempt`, which logs a failure instead of passing it on. The service reports a refusal
 * as false, and `demand` turns that into an error, so refusals and exceptions take the same path.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { Buttons, type ToolProps } from "../kit";
import kit from "../kit.module.css";

const TAG = "[LeagueDevTools]";
/**
 * The button's label spells out the 500 by itself, so change the two together.
 */
const POINTS = 500;

/** Only the log tells how it went. */
export function LeagueDeveloperToolsDialog({ open }: ToolProps) {
  const endSeason = () => {
    // The end of a season may bring up an interstitial, which should not have to share the screen
    // with this dialog.
    open.value = false;
    return attempt("simulateSeasonEnd", simulateSeasonEnd);
  };
  const actions: Record<string, () => Promise<void>> = {
    "🏆 Fill Bots": () => administer("FillLeagueWithBots"),
    "⏭️ Sim Season End": endSeason,
    "⬆️ +League Tier": () => administer("AddLeagueTier"),
    "⬇️ -League Tier": () => administer("SubLeagueTier"),
    "💎 +500 Points": () => attempt("addPoints", addPoints),
    "📊 Refresh League": () => attempt("league refresh", refresh),
  };
  return (
    <Dialog open={open} title="League Tools" cardClass={kit.wide}>
      <Buttons width="6rem">
        {Object.entries(actions).map(([label, action]) => (
          <Button key={label} size="small" onClick={() => void action()}>
            {label}
          </Button>
        ))}
      </Buttons>
    </Dialog>
  );
}

/**
 * The promise it returns does not reject, which is why the click handlers can drop it with `void`.
 */
async function attempt(what: string, work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    Log.Warn(`${TAG} ${what} failed: ${error}`);
  }
}

/** What the service refuses has failed like anything else. */
function demand(isDone: boolean): void {
  if (!isDone) throw new Error("refused");
}

const administer = (name: string) =>
  attempt(`league admin action '${name}'`, async () => {
    // A refusal throws here, so the line that reports completion is skipped.
    demand(await services.league.adminAction(name));
    Log.Info(`${TAG} league admin action '${name}' completed`);
  });

async function simulateSeasonEnd(): Promise<void> {
  const { league, interstitialPlanner } = services;
  demand(await league.adminAction("SimulateEnd"));
  Log.Info(`${TAG} SimulateEnd completed, refreshing league…`);
  // Comes before the planner is asked, so that the prompt is chosen after the new standings were
  // requested. The result is not checked: a refresh answered with false does not stop the search
  // for a prompt.
  await league.refreshLeaderboard();
  const prompt = interstitialPlanner.getLobbyPrompt();
  // Not awaited, so the action counts as finished while the interstitial is still up. Its errors
  // are swallowed here, since `attempt` would not see them.
  if (prompt) interstitialPlanner.display(prompt).catch(() => {});
  else Log.Info(`${TAG} no interstitial matched after SimulateEnd`);
}

async function addPoints(): Promise<void> {
  const isAdded = await services.league.incrementScore(POINTS);
  // Refreshes even when the points were refused, and only then lets `demand` raise the refusal. If
  // `incrementScore` throws, there is no refresh.
  await services.league.refreshLeaderboard();
  demand(isAdded);
  Log.Info(`${TAG} added ${POINTS} league points`);
}

async function refresh(): Promise<void> {
  // Here the refresh is the action itself, so false counts as a failure, unlike in the two
  // functions above.
  demand(await services.league.refreshLeaderboard());
  Log.Info(`${TAG} league leaderboard refreshed`);
}
