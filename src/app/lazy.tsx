import { signal } from "@preact/signals";
import type { ComponentChildren, ComponentType } from "preact";
import { useEffect } from "preact/hooks";
import { twice } from "../core/pause";
import { services } from "../core/services";
import { pageStays } from "../platform/pageStays";

export interface LazyComponent<Props> {
  (props: Props): ComponentChildren;
  /** Brings its code before it is shown. */
  fetch(): Promise<void>;
}

/**
 * A component whose code comes when it is first shown, or once there is a network; `meanwhile` stands in its place.
 * Code that can't be fetched breaks the page like any other fault, for only a new start helps.
 */
// @__NO_SIDE_EFFECTS__
export function lazy<Name extends string, Props extends object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
  meanwhile: ComponentChildren = null,
): LazyComponent<Props> {
  const arrival = signal<{ Component?: ComponentType<Props>; error?: unknown }>({});
  const fetch = async () => {
    if (arrival.peek().Component) return;
    const { [name]: Component } = await twice(load);
    arrival.value = { Component };
  };
  function Lazy(props: Props) {
    const { Component, error } = arrival.value;
    const { isOnline } = services.network;
    useEffect(() => {
      if (Component || !isOnline) return;
      fetch().catch(async (error) => {
        await pageStays();
        arrival.value = { error };
      });
    }, [isOnline]);
    if (error) throw error;
    return Component ? <Component {...props} /> : meanwhile;
  }
  return Object.assign(Lazy, { fetch });
}
