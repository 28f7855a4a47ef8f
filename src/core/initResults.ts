export interface InitResults {
  succeeded: boolean;
  totalTimeMs: number;
  /** Times by the device's clock, in milliseconds. */
  completedActions: { id: string; startTime?: number; completeTime?: number }[];
}

let results: InitResults | undefined;

/** How the start of this page went, for developers to look at. */
export const getInitResults = (): InitResults | undefined => results;

export function setInitResults(run: InitResults): void {
  results = run;
}
