import { CapacitorHttp } from "@capacitor/core";
import { device } from "./device";
import { runtime } from "./runtime";

export interface HttpRequest {
  url: string;
  method: string;
  headers?: Record<string, string>;
  data?: string;
  /** Milliseconds for connecting and for reading; without it the system's own limits hold. */
  timeoutMs?: number;
}

export interface HttpAnswer {
  status: number;
  /** A text, or the value that the native side already read from a JSON answer. */
  data: unknown;
}

export interface Http {
  /** Fails only when no answer came. */
  request(request: HttpRequest): Promise<HttpAnswer>;
}

const nativeHttp: Http = {
  request: async ({ url, method, headers, data, timeoutMs }) =>
    CapacitorHttp.request({
      url,
      method,
      headers,
      data,
      ...(timeoutMs ? { connectTimeout: timeoutMs, readTimeout: timeoutMs } : {}),
    }),
};

/** Past the cache: it would hold back a second request for an address until the first is over. */
const browserHttp: Http = {
  request: async ({ url, method, headers, data, timeoutMs }) => {
    const signal = timeoutMs ? AbortSignal.timeout(timeoutMs) : undefined;
    const answer = await runtime.fetch(url, { method, headers, body: data, signal, cache: "no-store" });
    return { status: answer.status, data: await answer.text() };
  },
};

/** Requests to the game's backend: on phones by the system's own stack, which no web rule holds back. */
export const http: Http = { ...(device.isNative ? nativeHttp : browserHttp) };
