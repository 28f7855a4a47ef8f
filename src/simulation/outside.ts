// All that the player's rules ask of later floors, and tell them. The manager there takes the place under
// this name, and adds the rest of its members to the interface.

export interface Events {
  isRunning(eventId: number): boolean;
}

export interface DuelJourney {
  readonly isRunning: boolean;
  /** None while there is no journey. */
  readonly levelCount: number | undefined;
  readonly livesAtStart: number | undefined;
  readonly bossId: string | undefined;
}

export interface League {
  readonly currentLeague: string;
  calculatePoints(scoringName: string, multiplier?: number): number;
  incrementScore(amount: number): Promise<boolean>;
}

export interface Tutorial {
  readonly isScriptActive: boolean;
  isScriptComplete(script: string | number): boolean;
}

export interface Attribution {
  readonly installCampaign: string;
  trackEvent(event: string): void;
  trackEventOnce(event: string): void;
}

export interface AdNetwork {
  readonly axon: GameEvents;
}

export interface GameEvents {
  trackAxonVirtualResourceTransaction(amount: number, resourceType: string): void;
}

declare module "../core/services" {
  interface Services {
    events: Events;
    duelJourney: DuelJourney;
    league: League;
    ftue: Tutorial;
    adjust: Attribution;
    adMediation: AdNetwork;
  }
}
