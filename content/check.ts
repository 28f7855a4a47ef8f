/*
 * Gathers the faults of the content as lines of text, and goes on after the first so that one run
 * shows them together. faultsOf first puts all entries into a Content, because a reference may
 * lead to any file. Names and ids are then compared across the whole list, and each entry is
 * searched by itself: its values, the messages nested in it, and the rules for its components. The
 * generators yield only the fault, and faultsOf puts the file and the name before it.
 */
import { type Message, toBinary } from "@bufbuild/protobuf";
import {
  type ComponentSet,
  ComponentSetSchema,
  type Grant,
  GrantType,
  type LocalizationKey,
  LocalizationSheet,
  type LootTableRoll,
  RequirementCheckType,
  RequirementType,
} from "../src/schema/generated/game_pb";
import { componentRules } from "./componentRules";
import { Content, type Entry, messagesIn } from "./entries";
import { templateIds } from "./ids";
import { hasText } from "./texts";

/** Everything that would break a running game, each with the file and the entry that hold it. */
export function faultsOf(entries: Entry[]): string[] {
  const content = new Content(entries);
  return [
    ...faultsOfNames(entries),
    ...entries.flatMap((entry) =>
      [...faultsOfEntry(entry, content)].map((fault) => `content/${entry.file}, ${entry.name}: ${fault}`),
    ),
  ];
}

function faultsOfNames(entries: Entry[]): string[] {
  const faults: string[] = [];
  // Names and ids share one map without mixing, as a string never equals a number as a key.
  const seen = new Map<string | number, Entry>();
  for (const entry of entries) {
    const earlier = seen.get(entry.name) ?? seen.get(entry.id);
    if (earlier) {
      faults.push(
        `content/${entry.file}, ${entry.name}: content/${earlier.file} has ${earlier.name} with the id ${earlier.id}`,
      );
    }
    // The later entry takes the place of the earlier one, so a third copy is reported against the
    // second.
    seen.set(entry.name, entry).set(entry.id, entry);
  }
  for (const name of Object.keys(templateIds)) {
    if (!seen.has(name)) faults.push(`content/ids.ts, ${name}: no file says what it is`);
  }
  return faults;
}

function* faultsOfEntry({ id, components }: Entry, content: Content): Generator<string> {
  const unwritable = faultOfValues(components);
  if (unwritable) yield unwritable;
  const messages = [...messagesIn(components)];
  // Holds the messages below the rolls meant for players without dice, grants included. They are
  // found again by identity, not by content, so both walks must yield the same objects.
  const firstDice = new Set(messages.filter(isForWhoOwnsNoDice).flatMap((roll) => [...messagesIn(roll)]));
  for (const message of messages) {
    yield* faultsOfReferences(message, content);
    if (message.$typeName === "game.Grant") {
      yield* faultsOfGrant(message as Grant, content, firstDice.has(message));
    }
    if (message.$typeName === "game.LocalizationKey") {
      const { sheet, key } = message as LocalizationKey;
      // The message has the sheet as a number, the texts go by its name: sheet 6 is looked up as
      // Events.
      if (!hasText(LocalizationSheet[sheet]!, key)) yield `no text ${LocalizationSheet[sheet]}/${key}`;
    }
  }
  for (const [name, rule] of Object.entries(componentRules)) {
    const component = components[name as keyof typeof componentRules];
    // The cast is needed because the loop loses which rule belongs to which component. The shared
    // name keeps them paired.
    if (component) yield* rule(component as never, content, id);
  }
}

/** Types don't tell whole numbers from others. */
function faultOfValues(components: ComponentSet): string | undefined {
  try {
    // Only the error matters, the bytes are dropped. Encoding stops at the first bad value, so an
    // entry with two of them shows the second once the first is mended.
    toBinary(ComponentSetSchema, components);
  } catch (error) {
    return (error as Error).message;
  }
}

const isForWhoOwnsNoDice = (message: Message): boolean =>
  message.$typeName === "game.LootTableRoll" &&
  (message as LootTableRoll).requirements?.unlock.some(
    ({ requirementType, checkType, checkAmount }) =>
      requirementType === RequirementType.MaxTilesRequirement &&
      checkType === RequirementCheckType.EqualTo &&
      checkAmount === 0,
  ) === true;

/** Fields whose names say that they hold the id of a template. */
const reference = /(etids?|entityTemplateId|subjectId|currencyId|tileCurrency)$|^startLtoOn/i;

function* faultsOfReferences(message: Message, content: Content): Generator<string> {
  for (const [field, value] of Object.entries(message)) {
    if (!reference.test(field)) continue;
    // Treats a single id and a list alike. Zero, an empty name and an unset field mean no
    // reference and pass.
    for (const id of [value].flat()) {
      if (id && !content.has(content.resolve(String(id)))) yield `${field} ${id} is no template`;
    }
  }
}

function* faultsOfGrant(grant: Grant, content: Content, ownsNoDice: boolean): Generator<string> {
  const { grantType, grantSubjectId, grantAmount, minAmount, maxAmount, loot } = grant;
  const subject = content.of(grantSubjectId);
  switch (grantType) {
    case GrantType.RandomResourceGrant:
      // Equal bounds are refused too: 5 to 5 is no random amount and belongs in a plain
      // ResourceGrant.
      if (minAmount >= maxAmount) yield `a random amount from ${minAmount} to ${maxAmount}`;
      if (!subject.resource) yield `gives ${grantSubjectId}, which is no resource`;
      break;
    case GrantType.ResourceGrant:
    case GrantType.ExpiringResourceGrant:
      if (!subject.resource) yield `gives ${grantSubjectId}, which is no resource`;
      break;
    case GrantType.LootTableGrant:
    case GrantType.LootGrant:
      // A grant may bring its own table, and then needs no subject.
      if (!loot && !subject.lootTable) yield `rolls ${grantSubjectId}, which is no loot table`;
      break;
    case GrantType.TilePartGrant:
      // To a player who owns these dice already, their cards would be worth nothing.
      if (grantSubjectId && !subject.tileStyle?.isExclusiveTile && !ownsNoDice) {
        yield "names dice that cards can complete";
      }
      break;
    case GrantType.TileStyleGrant:
      yield "gives whole dice, which nobody delivers";
      break;
    case GrantType.ExtendAdFreeGrant:
      if (grantAmount <= 0) yield "gives no time without ads";
      break;
  }
  const lasts = [
    GrantType.ExpiringResourceGrant,
    GrantType.DiscountedResourceGrant,
    GrantType.LeagueBoosterGrant,
  ];
  // Stands after the switch because ExpiringResourceGrant must pass both checks, and the other two
  // have no case above.
  if (lasts.includes(grantType) && grant.expiringSeconds <= 0) yield "gives something that lasts no time";
}
