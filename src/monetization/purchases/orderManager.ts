/*
 * Sends a receipt to the orders service and turns the answer into a verdict. Failures of transport
 * or parsing don't throw here but come back as an unsuccessful result with the verdict "unknown",
 * which leaves the purchase open for another try. Only a clear refusal becomes "refused". On the
 * way, each answer is also noted in the record of the newest purchase attempt.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { getServiceUrl, postServiceCommand, type ServiceAnswer } from "../../core/transport";
import { device } from "../../platform/device";
import { updateIapAttempt } from "./lastIapAttempt";

declare module "../../core/services" {
  interface Services {
    orders: OrderManager;
  }
}

const OrderErrorCodes = {
  UnknownErrorCode: 1000,
  RequestTimedOut: 1001,
  ResponseParseError: 1003,
} as const;

/** What the service says of a receipt. While it is "unknown", nobody could judge it: later it may be valid. */
type Verdict = "valid" | "refused" | "unknown";

interface VerificationResult extends ServiceAnswer {
  verdict: Verdict;
  // Empty on failure.
  receiptContents: string;
  receiptSignature: string;
}

const TAG = "[OrderManager]";
const LONGEST_PAYLOAD = 300;

const platformNames = { ios: "IPhonePlayer", android: "Android", web: "Editor" };

/** Lets the backend check with the stores what was paid for. */
export class OrderManager {
  async verifyPurchase(
    nativeSkuId: string,
    receiptData: string,
    contentId: string,
    msrpPennies: number,
    transactionId: string,
    metaData = "",
  ): Promise<VerificationResult> {
    Log.Info(`${TAG} verifying purchase for ${nativeSkuId}`);
    const { userAccount, gameConstants, environment } = services;
    // The response is missing when no usable answer came, for instance after a timeout; the error
    // code then says why, and unverified() wraps it with the verdict "unknown".
    const { errorCode, response } = await postServiceCommand(
      getServiceUrl("orders"),
      {
        actionName: "VerifyPurchase",
        postBody: {
          DeviceId: userAccount.deviceId,
          Platform: platformNames[device.platform],
          AppId: gameConstants.appId,
          GameSessionToken: userAccount.gameSessionToken ?? "",
          UserSessionToken: userAccount.userSessionToken ?? "",
          AppVersion: environment.version,
          DeviceModel: "",
          NativeSkuId: nativeSkuId,
          ContentId: contentId,
          MsrpPennies: msrpPennies,
          MetaData: metaData,
          ReceiptData: receiptData,
          TransactionId: transactionId,
        },
        parseResponse: readVerification,
      },
      {
        requestTimedOut: OrderErrorCodes.RequestTimedOut,
        responseParseError: OrderErrorCodes.ResponseParseError,
      },
      TAG,
      { onResponse: noteAnswer },
    );
    return response ?? unverified(errorCode);
  }
}

const textOf = (value: unknown) => (typeof value === "string" ? value : "");

const unverified = (errorCode: number, verdict: Verdict = "unknown"): VerificationResult => ({
  successful: false,
  errorCode,
  verdict,
  receiptContents: "",
  receiptSignature: "",
});

function readVerification(body: unknown): VerificationResult {
  const { Successful, ErrorCode, ReceiptContents, ReceiptSignature } = body as Record<string, unknown>;
  const receiptContents = textOf(ReceiptContents);
  const receiptSignature = textOf(ReceiptSignature);
  // An answer without a numeric code counts as 1000, which the next check treats as no judgement.
  const errorCode = typeof ErrorCode === "number" ? ErrorCode : OrderErrorCodes.UnknownErrorCode;
  // Neither "can't tell" nor "no error" judges the receipt.
  const isJudged = errorCode !== OrderErrorCodes.UnknownErrorCode && errorCode !== 0;
  // Successful: false with code 7 is a refusal; with code 0, 1000 or none it stays "unknown".
  const failure = Successful === false && isJudged ? "refused" : "unknown";
  // A refusal may come without receipt contents, so its verdict must survive here: code 7 with no
  // contents yields "refused", though the reported code becomes 1003. A claimed success without
  // contents or signature ends as "unknown".
  if (!receiptContents || !receiptSignature) return unverified(OrderErrorCodes.ResponseParseError, failure);
  const successful = Successful === true;
  return {
    successful,
    errorCode,
    verdict: successful ? "valid" : failure,
    receiptContents,
    receiptSignature,
  };
}

function noteAnswer(status: number, body: unknown): void {
  // JSON.stringify gives undefined for an undefined body, hence the fallback to an empty string.
  const payload = typeof body === "string" ? body : (JSON.stringify(body) ?? "");
  const code = (body as { ErrorCode?: unknown } | null)?.ErrorCode;
  updateIapAttempt({
    serverStatus: status,
    serverErrorCode: typeof code === "number" ? code : 0,
    serverPayload: payload.length > LONGEST_PAYLOAD ? `${payload.slice(0, LONGEST_PAYLOAD)}…` : payload,
  });
}
