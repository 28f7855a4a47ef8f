import { Log } from "../../core/log";
import { runtime } from "../../platform/runtime";

/** Decides which events a provider gets. Rates are percentages. */
export interface AnalyticsSampler {
  shouldFireCount(action: string): { shouldFire: boolean; sampleRate: number };
  setUserId?(id: number): void;
  loadInstrumentConfig?(config: InstrumentConfig): void;
  getGlobalSampleRate(): number;
  isGloballySampled(): boolean;
}

/** One provider's sampling rules as discovery sends them. Nothing in it is certain to have the right type. */
interface InstrumentConfig {
  Enabled?: unknown;
  BaseSampleRate?: unknown;
  Samplers?: unknown;
}

export class PermissiveAnalyticsSampler implements AnalyticsSampler {
  shouldFireCount() {
    return { shouldFire: true, sampleRate: 100 };
  }
  getGlobalSampleRate() {
    return 100;
  }
  isGloballySampled() {
    return true;
  }
}

const WILDCARD = "*";

/** Takes a share of the players, and of each player either all events of a name or none. */
export class UserPercentageAnalyticsSampler implements AnalyticsSampler {
  private enabled = true;
  private baseSampleRate = 100;
  private rates = new Map<string, number>();

  /** `sampleValue` is below 100. Until the player is known, chance decides. */
  constructor(private sampleValue = Math.floor(runtime.random() * 100)) {}

  /** The last two digits, then the others backwards as a fraction: 123456 gives 56.4321. */
  setUserId(id: number) {
    const digits = String(Math.abs(id)).padStart(3, "0");
    this.sampleValue = Number(`${digits.slice(-2)}.${[...digits.slice(0, -2)].reverse().join("")}`);
  }

  loadInstrumentConfig({ Enabled, BaseSampleRate, Samplers }: InstrumentConfig) {
    if (typeof Enabled === "boolean") this.enabled = Enabled;
    if (typeof BaseSampleRate === "number") this.baseSampleRate = BaseSampleRate;
    if (!Array.isArray(Samplers)) return;
    this.rates = new Map();
    let rules = 0;
    for (const rule of Samplers) {
      if (typeof rule !== "object" || rule === null || !("Action" in rule) || !("Rate" in rule)) continue;
      const [action, rate] = [String(rule.Action), Number(rule.Rate)];
      if (Number.isNaN(rate)) continue;
      rules++;
      // The first one for a name counts.
      if (!this.rates.has(action)) this.rates.set(action, rate);
    }
    Log.Info(`[UserPercentageSampler] loaded ${rules} sampling config(s)`);
  }

  shouldFireCount(action: string) {
    if (!this.enabled) return { shouldFire: false, sampleRate: 0 };
    const sampleRate = this.rates.get(action) ?? this.rates.get(WILDCARD) ?? this.baseSampleRate;
    return { shouldFire: this.sampleValue < sampleRate, sampleRate };
  }

  getGlobalSampleRate() {
    return this.baseSampleRate;
  }

  isGloballySampled() {
    return this.sampleValue < this.baseSampleRate;
  }
}
