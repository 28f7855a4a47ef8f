import { http } from "../platform/http";
import { Log } from "./log";
import { twice } from "./pause";
import { isJson, safeNumber } from "./records";
import { buildSettings, withScheme } from "./settings/buildSettings";

/** A dead connection must not hold up what waits for its answer. */
const LONGEST_WAIT_MS = 20_000;

const SERVICE_DEFAULTS = {
  discovery: "/Discover",
  identity: "/Identity",
  storage: "/Storage",
  orders: "/Orders",
  social: "/SocialCompressed",
  rtbf: "/RTBF",
} as const;

export type ServiceName = keyof typeof SERVICE_DEFAULTS;

export interface NativeRequestOptions {
  method?: string;
  headers?: Record<string, string>;
  data?: string;
  timeoutMs?: number;
}

export interface NativeRequestResult {
  status: number;
  ok: boolean;
  data: unknown;
}

/** One action of a backend service: what is asked, with its keys in the service's order, and how to read the answer. */
export interface ServiceCommand<Answer extends ServiceAnswer> {
  readonly actionName: string;
  readonly postBody: unknown;
  /** Whether it does no harm to ask again when the answer is lost or late. */
  readonly mayRepeat?: boolean;
  parseResponse(body: unknown): Answer;
}

export interface ServiceAnswer {
  successful: boolean;
  errorCode: number;
}

export interface ServiceErrorCodes {
  requestTimedOut: number;
  responseParseError: number;
}

export interface ServiceCallOptions {
  query?: [name: string, value: string][];
  /** Headers that depend on the very text that is sent, such as its signature. */
  headers?: (body: string) => Record<string, string>;
  onResponse?: (status: number, body: unknown) => void;
  timeoutMs?: number;
}

export interface ServiceResult<Answer> {
  successful: boolean;
  errorCode: number;
  response?: Answer;
}

export function getServiceUrl(name: ServiceName): string {
  const base = buildSettings.baseEndpoint;
  return (base ? withScheme(base) : (globalThis.location?.origin ?? "")) + SERVICE_DEFAULTS[name];
}

/** Fails when no answer came; any status that did come is an answer. */
export async function nativeRequest(
  url: string,
  { method = "GET", ...options }: NativeRequestOptions = {},
): Promise<NativeRequestResult> {
  const answer = await http.request({ url, method, ...options });
  const status = answer.status || 0;
  return { status, ok: status >= 200 && status <= 299, data: readJson(answer.data) };
}

function readJson(data: unknown): unknown {
  if (typeof data !== "string" || !/^\s*[[{]/.test(data)) return data;
  try {
    // Some services begin with a byte order mark, and phones leave it there.
    return JSON.parse(data.trim());
  } catch {
    return data;
  }
}

/** What services answer when they can't say what went wrong. */
const UNKNOWN_ERROR = 1000;

/** Whether a service has answered, if only with a refusal for a reason. All else may go well the next time. */
export const hasAnswered = ({ ok, data }: NativeRequestResult): boolean =>
  ok && isJson(data) && (data.Successful !== false || safeNumber(data, "ErrorCode") > UNKNOWN_ERROR);

/** Calls an action. Whatever goes wrong ends as a result and one warning. */
export async function postServiceCommand<Answer extends ServiceAnswer>(
  endpoint: string,
  command: ServiceCommand<Answer>,
  codes: ServiceErrorCodes,
  tag: string,
  options: ServiceCallOptions = {},
): Promise<ServiceResult<Answer>> {
  const action = command.actionName;
  const failed = (errorCode: number, reason: string): ServiceResult<Answer> => {
    Log.Warn(`${tag} ${reason}`);
    return { successful: false, errorCode };
  };

  let answer: NativeRequestResult;
  try {
    const query: [string, string][] = [["Action", action], ...(options.query ?? [])];
    const parameters = query.map((pair) => pair.map(encodeURIComponent).join("=")).join("&");
    const data = JSON.stringify(command.postBody);
    const headers = { "Content-Type": "application/json", ...options.headers?.(data) };
    const timeoutMs = options.timeoutMs ?? LONGEST_WAIT_MS;
    const ask = () =>
      nativeRequest(`${endpoint}?${parameters}`, { method: "POST", headers, data, timeoutMs });
    answer = await (command.mayRepeat ? twice(ask, hasAnswered) : ask());
  } catch (error) {
    return failed(codes.requestTimedOut, `request failed for ${action}: ${error}`);
  }

  options.onResponse?.(answer.status, answer.data);
  if (!answer.ok) return failed(codes.requestTimedOut, `HTTP ${answer.status} for ${action}`);
  const payload = () => truncateForLog(withoutCredentials(asText(answer.data)));
  if (typeof answer.data !== "object" || answer.data === null) {
    return failed(codes.responseParseError, `non-object response for ${action}: ${payload()}`);
  }

  let response: Answer;
  try {
    response = command.parseResponse(answer.data);
  } catch (error) {
    const reason = `failed to parse response for ${action}: ${error}; server payload: ${payload()}`;
    return failed(codes.responseParseError, reason);
  }
  const { successful, errorCode } = response;
  if (!successful)
    Log.Warn(`${tag} ${action} unsuccessful (code ${errorCode}); server payload: ${payload()}`);
  return { successful, errorCode, response };
}

export function truncateForLog(value: unknown, limit = 400): string {
  const text = asText(value);
  return text.length > limit ? `${text.slice(0, limit)}…(${text.length} chars)` : text;
}

function asText(value: unknown): string {
  if (typeof value === "string") return value;
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}

const credentials =
  /("(?:(?:game|user)?sessionToken|credential(?:Key|Value)|authToken|fullUrl)"\s*:\s*)"(?:[^"\\]|\\.)*"?/gi;

/** For the log, which leaves the device. Half an answer can hold them too. */
const withoutCredentials = (json: string) => json.replace(credentials, '$1"***"');

/** An address without its query, which may hold a signature. */
export const addressForLog = (address: string) => address.split("?", 1)[0]!;
