/**
 * How logic asks for a dialog without knowing it. `show` keeps the request and tells the host, which takes it,
 * opens the dialog and settles the promise through `resolve`.
 */
export interface RequestStore<Request extends object, Result> {
  show(request: Request): Promise<Result>;
  get(): Pending<Request, Result> | null;
  clear(): void;
  /** Registers the one host. Returns the way out, which never removes a successor. */
  on(host: () => void): () => void;
}

export type Pending<Request extends object, Result> = Request & {
  /** Given a promise, the asker waits for that too. */
  resolve(result: Result | Promise<Result>): void;
};

/** A request that a newer one replaces is answered with `refusal`, so nobody waits for ever. */
export function createRequestStore<Request extends object, Result>(
  refusal: NoInfer<Result>,
): RequestStore<Request, Result> {
  let pending: Pending<Request, Result> | null = null;
  const host = createHostPlace();
  return {
    show(request) {
      pending?.resolve(refusal);
      const { promise, resolve } = withResolvers<Result>();
      pending = { ...request, resolve };
      host.tell();
      return promise;
    },
    get: () => pending,
    clear() {
      pending = null;
    },
    on: host.on,
  };
}

/** For dialogs that all have to be seen: the host takes one request after the other. */
export interface RequestQueue<Request extends object, Result> {
  show(request: Request): Promise<Result>;
  take(): Pending<Request, Result> | null;
  readonly isEmpty: boolean;
  on(host: () => void): () => void;
}

export function createRequestQueue<Request extends object, Result>(): RequestQueue<Request, Result> {
  const waiting: Pending<Request, Result>[] = [];
  const host = createHostPlace();
  return {
    show(request) {
      const { promise, resolve } = withResolvers<Result>();
      waiting.push({ ...request, resolve });
      host.tell();
      return promise;
    },
    take: () => waiting.shift() ?? null,
    get isEmpty() {
      return waiting.length === 0;
    },
    on: host.on,
  };
}

function createHostPlace() {
  let listener: (() => void) | null = null;
  return {
    tell: () => listener?.(),
    on(host: () => void) {
      listener = host;
      return () => {
        if (listener === host) listener = null;
      };
    },
  };
}

function withResolvers<T>() {
  let resolve!: (value: T | Promise<T>) => void;
  const promise = new Promise<T>((settle) => {
    resolve = settle;
  });
  return { promise, resolve };
}
