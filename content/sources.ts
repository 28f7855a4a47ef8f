import { achievements } from "./achievements";
import { chests } from "./chests";
import { dailyGoals } from "./dailyGoals";
import { diceSets } from "./diceSets";
import { duelJourney } from "./duelJourney";
import { features } from "./features";
import { matches } from "./matches";
import { offers } from "./offers";
import { progression } from "./progression";
import { purchases } from "./purchases";
import { resources } from "./resources";
import { shop } from "./shop";
import type { Templates } from "./templates";
import { tuning } from "./tuning";
import { firstMatch } from "./tutorial/firstMatch";
import { introductions } from "./tutorial/introductions";
import { welcome } from "./tutorial/welcome";
import { wheels } from "./wheels";

/** Everything that goes into the archive, by file. */
export const sources: Record<string, Templates> = {
  "resources.ts": resources,
  "features.ts": features,
  "tuning.ts": tuning,
  "matches.ts": matches,
  "duelJourney.ts": duelJourney,
  "chests.ts": chests,
  "diceSets.ts": diceSets,
  "progression.ts": progression,
  "achievements.ts": achievements,
  "dailyGoals.ts": dailyGoals,
  "purchases.ts": purchases,
  "shop.ts": shop,
  "offers.ts": offers,
  "wheels.ts": wheels,
  "tutorial/firstMatch.ts": firstMatch,
  "tutorial/welcome.ts": welcome,
  "tutorial/introductions.ts": introductions,
};
