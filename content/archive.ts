/*
 * Packs the entries into the bytes of one ContentSet: the templates by their id, and an index
 * beside them. encodeContent goes through the entries once and fills three maps, asking tagsOf for
 * the tags, which go both into the template and into the index. It then encodes twice: first the
 * templates alone, for the hash, then the templates together with the index that holds this hash.
 */
import { createHash } from "node:crypto";
import { create, toBinary } from "@bufbuild/protobuf";
import {
  type ComponentSet,
  ContentSetSchema,
  EntityTag,
  type EntityTemplate,
  EntityTemplateSchema,
} from "../src/schema/generated/game_pb";
import { timestampFromMs } from "../src/schema/timestamp";
import type { Entry } from "./entries";
import { unusedResources } from "./resources";

/** The game finds these templates by tag: whatever has the component has the tag. */
const tagOfComponent = {
  resource: EntityTag.EntityTag_Resource,
  feature: EntityTag.EntityTag_Feature,
  iap: EntityTag.EntityTag_IAP,
  uxscript: EntityTag.EntityTag_UXScript,
  lto: EntityTag.EntityTag_LTO,
  achievement: EntityTag.EntityTag_Achievement,
  achievementGroup: EntityTag.EntityTag_AchievementGroup,
  levelConfig: EntityTag.EntityTag_LevelConfig,
  tileSet: EntityTag.EntityTag_TileSet,
  tileStyle: EntityTag.EntityTag_TileStyle,
  matchTuning: EntityTag.EntityTag_MatchTuning,
} satisfies { [Component in keyof ComponentSet]?: EntityTag };

/**
 * An entry gets a tag for each of its components that the table above lists, and an empty list if
 * there is none. A chest feature with feature and turnProgressChest is tagged as a Feature only.
 */
function tagsOf({ name, components }: Entry): EntityTag[] {
  const tags = Object.entries(tagOfComponent)
    .filter(([component]) => components[component as keyof typeof tagOfComponent])
    .map(([, tag]) => tag);
  // Abstract ones are left out of the developers' wallet editor.
  return unusedResources.includes(name) ? [...tags, EntityTag.EntityTag_Abstract] : tags;
}

/** The whole content as the game loads it. */
export function encodeContent(entries: Entry[], builtAt: number): Uint8Array {
  const entityTemplates: Record<number, EntityTemplate> = {};
  const entityIdToName: Record<number, string> = {};
  const entityTemplateByTag: Record<string, { entityTemplateIds: number[] }> = {};
  for (const entry of entries) {
    const tags = tagsOf(entry);
    // Ids must be unique here: a second entry with the same id would replace the first, yet still
    // count in entityTemplateCount. The build stops at such entries before, by faultsOf.
    entityTemplates[entry.id] = create(EntityTemplateSchema, {
      entityTemplateId: entry.id,
      components: entry.components,
      tags,
    });
    entityIdToName[entry.id] = entry.name;
    for (const tag of tags) {
      // The enum gives the name for the number, and the index goes by the name without its prefix:
      // EntityTag_LevelConfig becomes LevelConfig.
      const tagName = EntityTag[tag]!.replace("EntityTag_", "");
      entityTemplateByTag[tagName] ??= { entityTemplateIds: [] };
      entityTemplateByTag[tagName].entityTemplateIds.push(entry.id);
    }
  }
  // Covers the templates without the index. The hash can't contain itself, and builtOn would
  // change it with each build.
  const contentHash = createHash("sha256")
    .update(toBinary(ContentSetSchema, create(ContentSetSchema, { entityTemplates })))
    .digest("hex");
  const index = {
    entityTemplateByTag,
    contentHash,
    entityTemplateCount: entries.length,
    builtOn: timestampFromMs(builtAt),
    entityIdToName,
  };
  return toBinary(ContentSetSchema, create(ContentSetSchema, { entityTemplates, index }));
}
