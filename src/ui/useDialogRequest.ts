import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import type { Pending, RequestStore } from "../core/requestStore";

/** What the dialog that serves a request store has to show now, and how it answers. What comes meanwhile waits. */
export function useDialogRequest<Request extends object, Result>(store: RequestStore<Request, Result>) {
  const request = useSignal<Pending<Request, Result> | null>(null);
  const take = () => {
    if (request.peek()) return;
    request.value = store.get();
    store.clear();
  };
  useEffect(() => store.on(take), [store]);
  useEffect(take, [store, request.value]);
  const shown = request.value;
  return {
    request: shown,
    /** Closes the dialog. Whoever keeps this function answers the request for which they got it, and no later one. */
    answer(result: Result | Promise<Result>) {
      shown?.resolve(result);
      if (request.peek() === shown) request.value = null;
    },
  };
}
