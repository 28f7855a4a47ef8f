/*
 * Turns the template objects of each source into protobuf messages and offers ways to search them.
 * Entries come first, Content indexes them by id, and messagesIn walks down from whatever value it
 * is given.
 */
import { create, type Message, type MessageInitShape } from "@bufbuild/protobuf";
import { findTemplateId } from "../src/core/content/templateReference";
import { type ComponentSet, ComponentSetSchema } from "../src/schema/generated/game_pb";
import { type TemplateName, templateIds } from "./ids";
import type { Templates } from "./templates";

/** A template, and the file that says what it is. */
export interface Entry {
  file: string;
  name: TemplateName;
  id: number;
  components: ComponentSet;
}

/**
 * `create` also turns nested plain objects into messages with a `$typeName`, which messagesIn
 * relies on.
 */
export function readEntries(sources: Record<string, Templates>): Entry[] {
  return Object.entries(sources).flatMap(([file, templates]) =>
    (Object.keys(templates) as TemplateName[]).map((name) => ({
      file,
      name,
      id: templateIds[name],
      components: create(ComponentSetSchema, templates[name] as MessageInitShape<typeof ComponentSetSchema>),
    })),
  );
}

/** All components of one kind, and those of one template. */
export class Content {
  private readonly byId: Map<number, ComponentSet>;

  constructor(private readonly entries: Entry[]) {
    // If two entries share an id, the later one wins here, while `all` still lists both.
    this.byId = new Map(entries.map(({ id, components }) => [id, components]));
  }

  has(id: number): boolean {
    return this.byId.has(id);
  }

  /** 0 for none. */
  resolve(reference: string): number {
    return findTemplateId(reference, (name) => templateIds[name as TemplateName]) ?? 0;
  }

  /**
   * An unknown id gives an empty object, so callers can read a component without checking `has`
   * first.
   */
  of(id: number): Partial<ComponentSet> {
    return this.byId.get(id) ?? {};
  }

  all<Kind extends Exclude<keyof ComponentSet, "$typeName" | "$unknown">>(kind: Kind) {
    return this.entries.flatMap(({ id, name, components }) => {
      const component = components[kind];
      // Templates without this kind of component drop out, as flatMap removes the empty array.
      return component ? [{ id, name, component: component as NonNullable<ComponentSet[Kind]> }] : [];
    });
  }
}

/** A message and all those inside it. */
export function* messagesIn(value: unknown): Generator<Message> {
  if (typeof value !== "object" || value === null) return;
  if ("$typeName" in value) yield value as Message;
  // Lists and plain wrapper objects aren't yielded themselves, but are searched too. A parent
  // comes before its children.
  for (const member of Object.values(value)) yield* messagesIn(member);
}
