/*
 * Two duel journey templates come out of one function, which gives them the same bosses and bot
 * names and lets only the number of lives differ, 6 against 5.
 */
import type { Templates } from "./templates";

/**
 * Each name also yields an id and an icon name: "Salty Sal" becomes salty_sal and SaltySal. Only
 * the first space is replaced, so a name of three words would keep its second space in both.
 */
const bosses = ["Salty Sal", "Madame Coral", "Iron Hook", "Doctor Squall", "Queen Kraken", "Admiral Brass"];

/** Both kinds of players meet the same people, or a first purchase would change the ladder under way. */
const journey = (lives: number) => ({
  duelJourneyLocal: {
    lives,
    bossCharacters: bosses.map((name) => ({
      id: name.toLowerCase().replace(" ", "_"),
      name,
      botIcon: name.replace(" ", ""),
    })),
    botNames: [
      "Bosun Bea",
      "Captain Flint",
      "Marina",
      "Old Tom",
      "Pearl",
      "Skipper Jo",
      "Deckhand Dan",
      "Coraline",
      "Finn",
      "Gunner Gus",
      "Hazel Harbour",
      "Ines",
      "Jolly Jack",
      "Kai",
      "Lady Lagoon",
      "Mate Morgan",
      "Nell",
      "Otto Oar",
      "Peggy",
      "Quartermaster Quinn",
      "Rosie Reef",
      "Sandy",
      "Tide Tamer Tim",
      "Una",
      "Victor Voyage",
      "Wanda Wave",
      "Xavier",
      "Yara",
      "Zeke",
      "Barnacle Ben",
      "Stormy Stella",
      "Pilot Pete",
    ],
  },
});

export const duelJourney: Templates = {
  e_duel_journey_local_base: journey(6),
  e_duel_journey_local_non_payer: journey(5),
};
