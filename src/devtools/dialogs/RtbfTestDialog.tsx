/*
 * Feeds the bid-floor service with invented fills and no-fills, asks it for floors and shows what
 * it has gathered so far. The list of kinds drives the simulation buttons, the request buttons and
 * the lines of the report. Actions write their outcome to one shared signal; since the dialog
 * reads it while drawing, a new text there also brings a fresh reading of the local state.
 */
import { useSignal } from "@preact/signals";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { type AdFormat, adFormats } from "../../monetization/ads/adFormats";
import { ExperimentNames } from "../../simulation/experiments/experimentNames";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { Buttons, bind, Fact, Facts, Output, Section, type ToolProps } from "../kit";
import styles from "./RtbfTestDialog.module.css";

interface AdKind {
  format: AdFormat;
  /**
   * Chooses the high-CPM ad unit of the format over the default one.
   */
  isHigh: boolean;
}

/**
 * Default stands before high within a format. The report sorts by format alone and relies on this
 * order for the rest.
 */
const kinds: AdKind[] = [
  { format: "rewarded", isHigh: false },
  { format: "rewarded", isHigh: true },
  { format: "interstitial", isHigh: false },
  { format: "interstitial", isHigh: true },
];

const levelOf = ({ isHigh }: AdKind) => (isHigh ? "high" : "default");
const shortNameOf = ({ format }: AdKind) => adFormats[format].shortName;
/**
 * Differs for each of the kinds, which lets it serve as the key of their buttons as well as text.
 */
const describe = ({ format, isHigh }: AdKind) => `${format} (${isHigh ? "HIGH" : "default"})`;

/** Makes the bid-floor client believe in ads that never were. */
export function RtbfTestDialog({ open }: ToolProps) {
  // Kept as typed, so that a half-written "2." is not rewritten under the cursor. It becomes a
  // number only when a fill is simulated.
  const cpmText = useSignal("2.50");
  const result = useSignal("Tap a button below");

  function simulate(kind: AdKind, didFill: boolean): void {
    const cpm = Number(cpmText.value);
    // Asked as "not within range" so that NaN fails too: "abc" becomes NaN, and NaN >= 0 is false.
    // A no-fill has no price, so a bad text does not stop it.
    if (didFill && !(cpm >= 0 && cpm < Number.POSITIVE_INFINITY)) {
      result.value = `Invalid CPM value: ${cpmText.value}`;
      return;
    }
    // Comes before the message, so a report that throws leaves no word of success behind.
    report(kind, didFill ? cpm : null);
    result.value = didFill
      ? `✅ Simulated FILL — ${describe(kind)} @ $${cpm.toFixed(2)} CPM`
      : `❌ Simulated NO-FILL — ${describe(kind)}`;
    Log.Info(`[RtbfTest] ${result.value}`);
  }

  async function requestFloor(kind: AdKind): Promise<void> {
    // Stands until the answer comes. If two requests overlap, the one that ends last has the last
    // word.
    result.value = `Requesting bid floor for ${describe(kind)}...`;
    try {
      const { bidFloorCpm } = await services.rtbf.requestBidFloor(kind.isHigh, kind.format);
      result.value = `✅ Bid-floor request sent — floor=$${bidFloorCpm.toFixed(3)} for ${describe(kind)}`;
    } catch (error) {
      // The buttons do not wait for the promise, so a failure has to be told here.
      result.value = `Bid-floor request failed: ${error}`;
    }
  }

  return (
    <Dialog open={open} title="📊 RTBF (Bid Floor)">
      <Facts>
        <Experiment label="AdEvent logging exp." name={ExperimentNames.RtbfAdEventLogging} />
        <Experiment label="Bid-floor inference exp." name={ExperimentNames.RtbfBidFloor} />
      </Facts>
      <Section title="Local state">
        <Output>{describeLocalState()}</Output>
      </Section>
      <Section title="Simulated winning CPM">
        <input placeholder="2.50" aria-label="Simulated winning CPM" inputmode="decimal" {...bind(cpmText)} />
      </Section>
      <Section title="Simulate ad-event callback">
        {kinds.map((kind) => (
          <fieldset key={describe(kind)} class={styles.kind}>
            <legend>{`${kind.isHigh ? "High-CPM" : "Default"} ${kind.format}`}</legend>
            <Button size="small" onClick={() => simulate(kind, true)}>
              ✅ Fill
            </Button>
            <Button size="small" onClick={() => simulate(kind, false)}>
              ❌ No-Fill
            </Button>
          </fieldset>
        ))}
      </Section>
      <Section title="Request bid floor">
        <Buttons>
          {kinds.map((kind) => (
            <Button key={describe(kind)} size="small" onClick={() => requestFloor(kind)}>
              {shortNameOf(kind)} · {levelOf(kind)}
            </Button>
          ))}
        </Buttons>
      </Section>
      <Section title="Danger zone">
        <Button
          size="small"
          look="delete"
          onClick={() => {
            services.rtbf.clearLocalState();
            result.value = "Cleared local RTBF state (lags + fill-rate + impressions)";
          }}
        >
          🗑️ Clear local state
        </Button>
      </Section>
      <Section title="Last result">
        <Output>{result.value}</Output>
      </Section>
    </Dialog>
  );
}

function Experiment({ label, name }: { label: string; name: string }) {
  // Variant 1 alone counts as on; whatever else comes back is shown as OFF.
  const isOn = services.experiments.getVariant(name) === 1;
  return (
    <Fact label={label} tone={isOn ? "good" : "faint"}>
      {isOn ? "ON" : "OFF"}
    </Fact>
  );
}

/** Null: no ad came. */
function report(kind: AdKind, winningBidCpm: number | null): void {
  const { format, isHigh } = kind;
  const { adMediation, rtbf } = services;
  // The default id comes first and the high one second, since the boolean is turned into the
  // index: false gives 0, true gives 1.
  const adUnits = {
    rewarded: [adMediation.getDefaultRewardedId(), adMediation.getHighCpmRewardedId()],
    interstitial: [adMediation.getDefaultInterstitialId(), adMediation.getHighCpmInterstitialId()],
  };
  // `didFill` is derived from the price, so the two cannot disagree; a price of 0 is still a fill,
  // as only null means none. Where the service has no id for the unit, one is made up from level
  // and short name. The snapshot is taken anew for each report.
  rtbf.reportAdEvent({
    isHighRequest: isHigh,
    adFormat: format,
    adUnitId: adUnits[format][Number(isHigh)] ?? `dev_${levelOf(kind)}_${shortNameOf(kind).toLowerCase()}`,
    didFill: winningBidCpm !== null,
    winningBidCpm,
    snapshot: rtbf.captureSnapshot(format),
  });
}

/**
 * Lines up its columns with spaces, which works because Output draws preformatted text. The level
 * is padded to 7, the length of "default".
 */
function describeLocalState(): string {
  const { impressionsThisSession, fillRateTracker, lagTracker } = services.rtbf;
  // Null means too few samples, which is not the same as a rate of 0. A rate is a fraction: 0.25
  // is shown as "25.0%".
  const fillRate = fillRateTracker.getFillRate();
  // Sorts a copy, as the buttons also use `kinds`. Interstitial comes before rewarded, and the
  // stable sort keeps default ahead of high.
  const byFormat = kinds.toSorted((one, other) => one.format.localeCompare(other.format));
  return [
    `Impressions this session: ${impressionsThisSession}`,
    `Fill rate: ${fillRate === null ? "— (need 10+ samples)" : `${(fillRate * 100).toFixed(1)}%`}`,
    "Lags (newest → oldest):",
    ...byFormat.map((kind) => {
      const lags = lagTracker.getLagsFor(kind.format, kind.isHigh);
      // A null lag becomes a dash, to tell it from a price of 0: 2.5 and null give "$2.50 · —".
      const prices = lags.map((lag) => (lag === null ? "—" : `$${lag.toFixed(2)}`));
      return `  ${shortNameOf(kind).padEnd(3)} ${levelOf(kind).padEnd(7)}: ${prices.join(" · ")}`;
    }),
  ].join("\n");
}
