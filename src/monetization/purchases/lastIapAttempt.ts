/** For developers: how far the newest purchase got. */
interface IapAttempt {
  /** ISO time. */
  at: string;
  platform: string;
  product: string;
  receiptLen: number;
  txId: string;
  serverStatus: number;
  serverErrorCode: number;
  serverPayload: string;
  verifySuccessful: boolean;
  verifyErrorCode: number;
  granted: boolean;
  grantEtid: number;
  outcome: string;
}

/**
 * What must be known when an attempt begins; the rest starts from defaults.
 */
type Beginning = Pick<IapAttempt, "at" | "platform" | "product" | "receiptLen" | "txId">;

let last: IapAttempt | undefined;

/**
 * Replaces the previous attempt entirely. The given fields are spread last, so a caller's outcome
 * wins over "started".
 */
export function beginIapAttempt(fields: Beginning & Partial<Pick<IapAttempt, "outcome">>): void {
  last = {
    serverStatus: 0,
    serverErrorCode: 0,
    serverPayload: "",
    verifySuccessful: false,
    verifyErrorCode: 0,
    granted: false,
    grantEtid: 0,
    outcome: "started",
    ...fields,
  };
}

/** Does nothing before an attempt has begun. */
export function updateIapAttempt(fields: Partial<IapAttempt>): void {
  // Builds a new object, so an attempt that was read earlier keeps its values.
  if (last) last = { ...last, ...fields };
}

export const getLastIapAttempt = (): IapAttempt | undefined => last;
