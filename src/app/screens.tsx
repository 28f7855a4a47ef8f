import { signal } from "@preact/signals";
import type { ComponentChildren, ComponentType } from "preact";
import { useEffect } from "preact/hooks";

// biome-ignore lint/suspicious/noExplicitAny: each screen has properties of its own
type Screen = ComponentType<any>;

/** Each is fetched when it is first shown. The file of a screen is named for what it exports. */
const files = import.meta.glob<Record<string, Screen>>([
  "../screens/*/*{Page,Dialog,Sequence,WithEmail}.tsx",
  "../match/MatchPage.tsx",
  "!../screens/common/*",
]);

/** Nothing for a screen that isn't built yet: what leads to it is then locked. `meanwhile` is shown until it is there. */
export function findScreen(name: string, meanwhile: ComponentChildren = null): Screen | undefined {
  const path = Object.keys(files).find((file) => file.endsWith(`/${name}.tsx`));
  if (path) return lazy(async () => (await files[path]!())[name]!, meanwhile);
}

/** Code that can't be fetched breaks the page like any other fault: only a new start helps. */
function lazy(load: () => Promise<Screen>, meanwhile: ComponentChildren): Screen {
  const arrival = signal<{ Screen?: Screen; error?: unknown }>({});
  return function Lazy(props) {
    const { Screen, error } = arrival.value;
    useEffect(() => {
      if (Screen) return;
      load().then(
        (Screen) => {
          arrival.value = { Screen };
        },
        (error) => {
          arrival.value = { error };
        },
      );
    }, []);
    if (error) throw error;
    return Screen ? <Screen {...props} /> : meanwhile;
  };
}
