/*
 * Loads the game's templates, from the CDN or from the app, and finds them by name, id or tag.
 * Both ways in end in deserializeContentSet, which decodes the index at once but keeps each
 * template as bytes. Names are the main key: ids and tags are first turned into names and then
 * looked up. Until a load succeeds, lookups find nothing.
 */
import { create } from "@bufbuild/protobuf";
import { runtime } from "../../platform/runtime";
import { fromBytes } from "../../schema/forms";
import { ContentArchiveSchema } from "../../schema/generated/content_archive_pb";
import {
  type ComponentSet,
  ComponentSetSchema,
  EntityTag,
  type EntityTemplate,
  type EntityTemplateIndex,
  EntityTemplateIndexSchema,
  EntityTemplateSchema,
} from "../../schema/generated/game_pb";
import { timestampToMs } from "../../schema/timestamp";
import type { AppConfiguration } from "../discoveryManager";
import { Log } from "../log";
import { assetAddress, downloadAsset } from "./assetArchive";
import { findTemplateId } from "./templateReference";

declare module "../services" {
  interface Services {
    content: ContentManager;
  }
}

export interface ContentTemplate {
  /** The template's name, for its id is only a number. */
  readonly entityTemplateId: string;
  /** The parent's name. Nothing is taken over from it. */
  readonly inherits?: string;
  readonly components: ComponentSet;
  /** As "Abstract" or "UXScript". */
  readonly tags: string[];
  readonly proto: EntityTemplate;
}

export interface ContentIndexSummary {
  /** Template names by tag in lower case. */
  byTag: Map<string, string[]>;
  contentHash: string;
  count: number;
  builtOn: string;
}

/** The game's tuning: every template by name, id or tag. */
export class ContentManager {
  private templates = new Map<string, ContentTemplate>();
  private names = new Map<number, string>();
  /**
   * An empty summary, so that index can be read before anything is loaded.
   */
  index: ContentIndexSummary = summarize(undefined, String);
  loaded = false;

  async initFromCdn(
    appConfiguration: AppConfiguration,
    environmentName: string,
    version: string,
  ): Promise<void> {
    const address = assetAddress(appConfiguration, environmentName, "ContentSet", version);
    Log.Info(`[ContentManager] downloading content set from ${address}`);
    this.deserializeContentSet(await downloadAsset(address, "ContentSet", version));
  }

  /** The content that travels with the app. */
  async init(): Promise<void> {
    const answer = await runtime.fetch("/content.bin");
    if (!answer.ok) throw new Error(`Failed to load content set: ${answer.status} ${answer.statusText}`);
    this.deserializeContentSet(new Uint8Array(await answer.arrayBuffer()));
  }

  /**
   * Both messages are decoded before any field changes, so bytes that fail there leave the earlier
   * content in place. A later load replaces the maps as a whole.
   */
  deserializeContentSet(bytes: Uint8Array): void {
    const archive = fromBytes(ContentArchiveSchema, bytes);
    const index = fromBytes(EntityTemplateIndexSchema, archive.index);
    const names = new Map(Object.entries(index.entityIdToName).map(([id, name]) => [Number(id), name]));
    // An id without a name goes by its digits, so template 3 is stored as "3".
    const nameOf = (id: number) => names.get(id) ?? String(id);
    this.names = names;
    this.templates = new Map(
      Object.entries(archive.entityTemplates).map(([id, template]) => {
        const name = nameOf(Number(id));
        return [name, new StoredTemplate(name, template, nameOf)];
      }),
    );
    this.index = summarize(index, nameOf);
    // Set last, so true means that the maps and the index are filled.
    this.loaded = true;
    const { count, contentHash } = this.index;
    Log.Info(`[ContentManager] Loaded ${count} templates (hash: ${contentHash.slice(0, 8)})`);
  }

  get templateCount(): number {
    return this.index.count;
  }

  getTemplateByName(name: string): ContentTemplate | undefined {
    return this.templates.get(name);
  }

  /**
   * Goes by way of the name, so a template whose id isn't in the index is undefined here, though
   * getTemplateByName finds it by its digits.
   */
  getTemplateById(id: number): ContentTemplate | undefined {
    const name = this.names.get(id);
    return name === undefined ? undefined : this.templates.get(name);
  }

  /** In the content's own order. */
  getTemplatesByTag(tag: string): ContentTemplate[] {
    const names = this.index.byTag.get(tag.toLowerCase()) ?? [];
    // The index may name templates that the archive doesn't hold; they are left out.
    return names.map((name) => this.templates.get(name)).filter((template) => template !== undefined);
  }

  has(name: string): boolean {
    return this.templates.has(name);
  }

  resolveEntityName(id: number): string | undefined {
    return this.names.get(id);
  }

  resolveEntityId(name: string): number | undefined {
    // Searches all names, as there is no map from name to id. If two ids share a name, the first
    // one counts.
    for (const [id, candidate] of this.names) if (candidate === name) return id;
    return undefined;
  }

  resolveCostId(costEtid: string): number | undefined {
    return findTemplateId(costEtid, (name) => this.resolveEntityId(name));
  }
}

/**
 * Without an index this gives an empty map, empty texts and a count of 0. The count is that of the
 * names in the index, not of the templates stored.
 */
function summarize(
  index: EntityTemplateIndex | undefined,
  nameOf: (id: number) => string,
): ContentIndexSummary {
  const tags = Object.entries(index?.entityTemplateByTag ?? {});
  return {
    byTag: new Map(tags.map(([tag, set]) => [tag.toLowerCase(), set.entityTemplateIds.map(nameOf)])),
    contentHash: index?.contentHash ?? "",
    count: Object.keys(index?.entityIdToName ?? {}).length,
    builtOn: index?.builtOn ? new Date(timestampToMs(index.builtOn)).toISOString() : "",
  };
}

/** Decoded when it is first read: a start needs few of the templates, and all of them would hold it up. */
class StoredTemplate implements ContentTemplate {
  /**
   * Kept after the first read, so each template is decoded once and every caller shares the same
   * message.
   */
  private message?: EntityTemplate;

  constructor(
    readonly entityTemplateId: string,
    private readonly bytes: Uint8Array,
    private readonly nameOf: (id: number) => string,
  ) {}

  /**
   * A damaged template throws here, at its first read, and not during the load.
   */
  get proto(): EntityTemplate {
    this.message ??= fromBytes(EntityTemplateSchema, this.bytes);
    return this.message;
  }

  /**
   * Stores an empty set in the message if there is none. Callers can read a component without a
   * check, and get the same object each time.
   */
  get components(): ComponentSet {
    this.proto.components ??= create(ComponentSetSchema);
    return this.proto.components;
  }

  /**
   * An id of 0 means no parent.
   */
  get inherits(): string | undefined {
    return this.proto.inherits ? this.nameOf(this.proto.inherits) : undefined;
  }

  get tags(): string[] {
    // The enum maps the number back to its name, which loses its prefix: EntityTag_LTO becomes
    // "LTO". A number newer than the enum stays as text, such as "999".
    return this.proto.tags.map((tag) => EntityTag[tag]?.replace("EntityTag_", "") ?? String(tag));
  }
}
