// @vitest-environment happy-dom
import type { MessageInitShape } from "@bufbuild/protobuf";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { services } from "../../core/services";
import { RequirementType, type UXScriptActionSchema, UxScriptContext } from "../../schema/generated/game_pb";
import { gameState } from "../../simulation/gameState";
import { FtueEventBus } from "./eventBus";
import { lockedWord } from "./steps";
import { loadTutorial, send } from "./testTutorial";

type Action = MessageInitShape<typeof UXScriptActionSchema>;

/**
 * The script contexts are pulled out once; inMatch is the one that most scripts here ask for.
 */
const { GameScriptContext, HomeContext } = UxScriptContext;
const inMatch = [{ context: GameScriptContext }];

/**
 * With showContinueButton true and no criteria of its own, such an action waits for TapAnywhere.
 * With false it awaits nothing and ends as soon as it begins.
 */
const overlay = (showContinueButton: boolean) => ({
  case: "tutorialOverlay" as const,
  value: { showContinueButton },
});
/**
 * Left empty, eventCriteria accepts the event with any id. Otherwise an id that the event carries
 * must equal it.
 */
const until = (eventName: string, eventCriteria = "") => ({
  case: "viewEvent" as const,
  value: { events: [{ eventName, eventCriteria }] },
});
/** An action that can be told from the others by what it highlights. */
const step = (name: string, action: Action) => ({ ...action, highlightElements: [{ name }] }) as Action;

beforeEach(() => {
  vi.spyOn(console, "log").mockImplementation(() => {});
});
// One test runs on fake timers, and the next must not inherit its stopped clock.
afterEach(() => {
  vi.useRealTimers();
});

describe("a script", () => {
  it("waits in each action for what the player does there, and is remembered when it is over", async () => {
    // Ids are places in this list: e_ftue_welcome is 0 and e_ftue_later is 1, while 7 names no
    // template at all.
    const ftue = await loadTutorial({
      e_ftue_welcome: {
        contexts: inMatch,
        suspendPersistence: true,
        onCompleteFlags: ["welcomed"],
        onCompleteOtherUxScriptsToCompleteEtids: [1, 7],
        states: [
          {
            actions: [
              step("talk", { Action: overlay(true) }),
              step("in passing", { Action: overlay(false) }),
              step("roll", {
                Action: overlay(true),
                AdvancementCriteria: until("ButtonClicked", "RollButton"),
              }),
            ],
          },
          {
            actions: [
              step("fire", { Action: { case: "hold", value: {} }, AdvancementCriteria: until("ShotTaken") }),
            ],
          },
        ],
      },
      e_ftue_later: { contexts: [{ context: HomeContext }] },
    });
    ftue.lookForScripts(GameScriptContext);
    // The driver is kept in a variable, because the manager lets go of it when the script ends.
    const driver = ftue.activeDriver!;
    const seen = () => driver.highlightKeys[0];
    const path = [seen()];
    for (const [type, id] of [
      ["ShotTaken"],
      ["TapAnywhere"],
      ["TapAnywhere"],
      ["ButtonClicked", "ScanButton"],
      ["ButtonClicked", "RollButton"],
    ] as const) {
      send(type, id);
      path.push(seen());
    }
    // ShotTaken doesn't end "talk". The first tap does, and "in passing" ends at once, so "roll"
    // is next. There the second tap counts for nothing, since criteria of its own replace the
    // continue button's tap. ScanButton has the wrong id, and RollButton leads on to "fire" in the
    // second state.
    expect(path).toEqual(["talk", "talk", "roll", "roll", "roll", "fire"]);
    expect(services.simulation.persistenceEnabled).toBe(false);

    // The check sits inside the listener, so the flag has to be set already when the event is
    // sent, not merely soon after.
    const flagsChanged = vi.fn(() => expect(gameState.player.checkFlag("welcomed")).toBe(true));
    window.addEventListener("__playerFlagsChanged", flagsChanged, { once: true });
    send("ShotTaken");
    expect(flagsChanged).toHaveBeenCalled();
    expect(ftue.isScriptActive).toBe(false);
    expect(ftue.activeDriver).toBeNull();
    expect(services.simulation.persistenceEnabled).toBe(true);
    // The script itself is complete, looked up by number. So is e_ftue_later, which never ran but
    // is listed as completed along with it. The unknown id 7 stays incomplete.
    expect([
      ftue.isScriptComplete(0),
      ftue.isScriptComplete("e_ftue_later"),
      ftue.isScriptComplete(7),
    ]).toEqual([true, true, false]);

    // A completed script isn't found a second time, though its context still fits.
    ftue.lookForScripts(GameScriptContext);
    expect(ftue.isScriptActive).toBe(false);
  });

  it("shows nothing during the delay of an action, and hears nothing", async () => {
    // The clock is faked before the script starts, so that its delays are set on the fake timers.
    vi.useFakeTimers();
    const ftue = await loadTutorial({
      e_ftue_slow: {
        contexts: inMatch,
        states: [
          {
            actions: [
              step("late", {
                delayMs: 500,
                showUnderlay: true,
                underlayTransparency: 0.5,
                Action: overlay(true),
              }),
              step("passed", { delayMs: 500 }),
            ],
          },
        ],
      },
    });
    ftue.lookForScripts(GameScriptContext);
    const driver = ftue.activeDriver!;
    // If this tap were heard, "late" would be over before it was ever shown, and the check after
    // the delay would fail.
    send("TapAnywhere");
    expect([driver.highlightKeys, driver.showBackdrop]).toEqual([[], false]);
    vi.advanceTimersByTime(500);
    // A transparency of 0.5 in the script comes out as an opacity of 0.25.
    expect([driver.highlightKeys, driver.showBackdrop, driver.backdropOpacity]).toEqual([
      ["late"],
      true,
      0.25,
    ]);
    // The tap ends "late". "passed" then waits out its own 500 ms and, awaiting no event, ends the
    // script.
    send("TapAnywhere");
    vi.advanceTimersByTime(500);
    expect(ftue.isScriptComplete("e_ftue_slow")).toBe(true);
  });

  it("leaves out the states that are to be skipped", async () => {
    const skip = [{ requirementType: RequirementType.TrueRequirement }];
    // The one state serves both scripts. Were it not skipped, it would wait for a tap and "never"
    // would be highlighted.
    const skipped = { requirements: { skip }, actions: [step("never", { Action: overlay(true) })] };
    const ftue = await loadTutorial({
      e_ftue_old: { contexts: inMatch, states: [skipped, skipped] },
      e_ftue_new: {
        contexts: inMatch,
        states: [skipped, { actions: [step("news", { Action: overlay(true) })] }],
      },
    });
    // Both states of e_ftue_old are skipped, so this look completes it with nothing shown. It
    // takes a second look to reach e_ftue_new.
    ftue.lookForScripts(GameScriptContext);
    expect(ftue.isScriptComplete("e_ftue_old")).toBe(true);
    ftue.lookForScripts(GameScriptContext);
    expect(ftue.activeDriver?.highlightKeys).toEqual(["news"]);
  });

  it("ends at once when it is forced to, and leaves nothing behind", async () => {
    const lockWord = { case: "lockWord" as const, value: { word: "anchor" } };
    // The second action has a delay, yet the forced end is expected within the same call, without
    // waiting those 100 ms.
    const actions = [{ Action: lockWord, AdvancementCriteria: until("ShotTaken") }, { delayMs: 100 }];
    const ftue = await loadTutorial({ e_ftue_word: { contexts: inMatch, states: [{ actions }] } });
    ftue.lookForScripts(GameScriptContext);
    // The import is a live binding, so each read of lockedWord gives its present value.
    expect(lockedWord).toBe("anchor");
    ftue.forceComplete();
    // Forcing the end must still run the onComplete of the action that was under way, or the word
    // would stay locked.
    expect(lockedWord).toBeNull();
    expect(ftue.isScriptComplete("e_ftue_word")).toBe(true);

    ftue.resetAllProgress();
    ftue.lookForScripts(GameScriptContext);
    expect(ftue.isScriptActive).toBe(true);
  });
});

describe("looking for a script", () => {
  // It waits for a tap, so a script that is found stays active long enough to be looked at.
  const talk = { states: [{ actions: [{ Action: overlay(true) }] }] };
  const never = { visible: [{ requirementType: RequirementType.Unachieveable }] };

  it("finds the first that is due on this occasion", async () => {
    // The order matters: each script before e_due has one reason to be passed over, be it a tag,
    // the context, its modifier or a requirement.
    const ftue = await loadTutorial(
      {
        e_base_by_name: { contexts: inMatch },
        e_base_by_number: { contexts: inMatch },
        e_other_place: { ...talk, contexts: [{ context: HomeContext }] },
        e_other_time: { ...talk, contexts: [{ context: GameScriptContext, contextModifierInt: 251 }] },
        e_not_yet: { ...talk, contexts: inMatch, requirements: never },
        e_nor_seen: { ...talk, contexts: inMatch, viewRequirements: never },
        e_due: { ...talk, contexts: inMatch },
        e_due_too: { ...talk, contexts: inMatch },
      },
      { e_base_by_name: ["Abstract"], e_base_by_number: ["5"] },
    );
    ftue.lookForScripts(GameScriptContext);
    expect(ftue.activeDriver?.scriptEtid).toBe("e_due");
    // e_other_time would fit now, but a running script isn't replaced.
    ftue.lookForScripts(GameScriptContext, 251);
    expect(ftue.activeDriver?.scriptEtid).toBe("e_due");
    ftue.forceComplete();
    // With e_due over, e_other_time comes first because it stands ahead of e_due_too.
    ftue.lookForScripts(GameScriptContext, 251);
    expect(ftue.activeDriver?.scriptEtid).toBe("e_other_time");
  });
});

describe("the events of the tutorial", () => {
  it("reach the listeners that were there, one failing or not", async () => {
    const bus = new FtueEventBus();
    const heard: string[] = [];
    const warned = vi.spyOn(console, "warn").mockImplementation(() => {});
    bus.on(() => {
      heard.push("first");
      bus.on(() => heard.push("newcomer"));
      // stopLast is declared further down, which works because this listener runs only on emit,
      // after that line.
      stopLast();
      throw new Error("broken");
    });
    bus.on(({ type }) => heard.push(type));
    const stopLast = bus.on(() => heard.push("stopped"));
    const shot = bus.once(({ type }) => type === "ShotTaken");
    bus.emit({ type: "RollComplete" });
    // The newcomer was added during this event and misses it. The last listener was stopped before
    // its turn, and the error didn't keep the second from hearing.
    expect(heard).toEqual(["first", "RollComplete"]);
    // This has to be checked before the next emit, in which the first listener throws again.
    expect(warned).toHaveBeenCalledOnce();
    bus.emit({ type: "ShotTaken", id: "1" });
    expect(await shot).toEqual({ type: "ShotTaken", id: "1" });
  });
});
