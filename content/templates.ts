import type { Message } from "@bufbuild/protobuf";
import type { ComponentSet } from "../src/schema/generated/game_pb";
import type { TemplateName } from "./ids";

/** A message as plain data: any field may be left out. */
export type Data<T> = T extends Message
  ? { [Field in Exclude<keyof T, "$typeName" | "$unknown">]?: Data<T[Field]> }
  : T extends object
    ? { [Key in keyof T]: Data<T[Key]> }
    : T;

/** What a template is made of: a feature, a shop, a loot table ... Nothing is inherited. */
export type Components = Data<ComponentSet>;

/** Templates by name. Their order is the order in which the game loads them. */
export type Templates = { [Name in TemplateName]?: Components };
