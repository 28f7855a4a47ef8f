/*
 * Tests how the manifest is chosen and cached, how archives are fetched, and how content is looked
 * up. Storage is a map and the network is the answer function, while asked records each address
 * requested. ZIP archives and protobuf messages are built for real, so unpacking, checksums and
 * decoding run as they do in the game.
 */
import { create, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { zipSync } from "fflate";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { replaceService } from "../../platform/replaceService";
import { runtime } from "../../platform/runtime";
import { storageOn } from "../../platform/testStorage";
import { webStorage } from "../../platform/webStorage";
import { ContentSetSchema, EntityTag } from "../../schema/generated/game_pb";
import { AssetManifestSchema } from "../../schema/generated/manifest_pb";
import { ApplicationVersion } from "../applicationVersion";
import { ContentManager } from "./contentManager";
import { deriveRequiredVersion, ManifestManager } from "./manifestManager";

const disk = new Map<string, string>();
/**
 * A function and not a Response, because a body can be read only once and a retry needs a new one.
 */
let answer: () => Response;
let asked: string[];
const undo: (() => void)[] = [];

beforeEach(() => {
  disk.clear();
  asked = [];
  undo.push(
    replaceService(webStorage, storageOn(disk)),
    replaceService(runtime, {
      fetch: async (url) => {
        asked.push(url);
        return answer();
      },
    }),
  );
});
afterEach(() => {
  for (const restore of undo.splice(0)) restore();
});

const zipped = (name: string, bytes: Uint8Array) =>
  new Response(zipSync({ [name]: bytes }) as Uint8Array<ArrayBuffer>);

/** One bit has tipped over on the way. */
function damaged(name: string): Response {
  // Level 0 stores the bytes uncompressed. They begin after a header of 30 bytes and the name, so
  // index 60 + name.length hits byte 30 of the content. The archive still unpacks, and only the
  // checksum gives the damage away.
  const archive = zipSync({ [name]: new Uint8Array(100) }, { level: 0 });
  archive[60 + name.length]! ^= 1;
  return new Response(archive as Uint8Array<ArrayBuffer>);
}

describe("the manifest", () => {
  // For app 1.0.107 the key "soon" is invalid and 1.1.0 is too new. Of the two left, 1.0.100 is
  // the higher, which gives 4.0.0.
  const table = { "1.0.0": "3.0.0", "1.0.100": "4.0.0", soon: "9.0.0", "1.1.0": "5.0.0" };

  // The table may come as pairs or as an object. The last case shows that a matching entry with an
  // unreadable value ends as 0.0.0 and doesn't fall back to the default.
  test.each([
    ["1.0.107", { manifestVersionMapMap: Object.entries(table) }, "4.0.0"],
    ["1.0.107", { manifestVersionMap: table }, "4.0.0"],
    ["0.9.0", { manifestVersionMap: table, defaultManifestVersion: "2.0.0" }, "2.0.0"],
    ["0.9.0", { manifestVersionMap: table }, "0.0.0"],
    ["1.0.107", { manifestVersionMap: null, defaultManifestVersion: "2.0.0" }, "2.0.0"],
    ["1.0.0", { manifestVersionMap: { "1.0.0": "?" }, defaultManifestVersion: "2.0.0" }, "0.0.0"],
  ])("for version %s of the app and %o is that of %s", (version, configuration, expected) => {
    expect(`${deriveRequiredVersion(configuration, ApplicationVersion.parse(version))}`).toBe(expected);
  });

  test.each([
    ["another version", "0.9.0", "AAAA"],
    ["a damaged copy", "1.0.0", "?"],
  ])("%s in the cache is replaced", async (_case, version, content) => {
    // The first case fails the version check. The second passes it, but its content can't be
    // decoded.
    disk.set("manifest_cache", content).set("manifest_cache_version", version);
    const manifest = create(AssetManifestSchema, { contents: { ContentSet: { version: "1.0.8" } } });
    answer = () => zipped("Manifest-1.0.0.bytes", toBinary(AssetManifestSchema, manifest));
    // Each start has a new manager, so the second can know the version only from storage. One
    // request for two starts proves that the replaced copy was used.
    const start = async () => {
      const manager = new ManifestManager();
      const configuration = { cdnUrl: "cdn.example", AndroidPlayer: { defaultManifestVersion: "1.0.0" } };
      await manager.init(configuration, ApplicationVersion.parse("1.0.0"), "prod");
      return manager.getRequiredVersion("ContentSet");
    };
    expect(await start()).toBe("1.0.8");
    expect(await start()).toBe("1.0.8");
    expect(asked).toEqual(["https://cdn.example/Assets/prod/android/Manifest-1.0.0.zip"]);
  });
});

// The damaged archive fails its checksum after it has arrived in full. The endless one never gives
// its bytes, so only a timer can lead to the second request.
test.each([
  ["was damaged on its way", () => damaged("ContentSet-1.0.9.bytes")],
  ["never ends", () => new Response(new ReadableStream())],
])("an archive that %s is fetched anew", async (_, first) => {
  vi.useFakeTimers();
  // The second answer holds an empty entry. That is a valid protobuf message with nothing set, so
  // the load succeeds.
  const answers = [first(), zipped("ContentSet-1.0.9.bytes", new Uint8Array())];
  answer = () => answers.shift()!;
  const manager = new ContentManager();
  const loading = manager.initFromCdn({ cdnUrl: "cdn.example" }, "dev", "1.0.9");
  // The timers must run before loading is awaited, for under fake timers it would otherwise never
  // settle.
  await vi.runAllTimersAsync();
  await loading;
  expect([manager.loaded, asked.length]).toEqual([true, 2]);
  vi.useRealTimers();
});

describe("content", () => {
  // Written with ContentSetSchema but read by the manager with ContentArchiveSchema, so these
  // tests also show that the two agree on the wire.
  const load = (content: MessageInitShape<typeof ContentSetSchema>) => {
    const manager = new ContentManager();
    manager.deserializeContentSet(toBinary(ContentSetSchema, create(ContentSetSchema, content)));
    return manager;
  };

  test("is found by name, id and tag", () => {
    const { EntityTag_Abstract, EntityTag_LTO } = EntityTag;
    const manager = load({
      entityTemplates: {
        1: { tags: [EntityTag_Abstract, EntityTag_LTO, 999 as EntityTag] },
        2: { inherits: 1, components: { lto: {}, feature: {} } },
        3: {},
      },
      index: {
        entityIdToName: { 1: "e_base", 2: "e_offer" },
        entityTemplateByTag: { LTO: { entityTemplateIds: [2, 5, 1] } },
        contentHash: "0123456789",
      },
    });
    // Both ways lead to the same object, and numbers for templates come out as names.
    const offer = manager.getTemplateById(2);
    expect(offer).toBe(manager.getTemplateByName("e_offer"));
    expect(offer).toMatchObject({ entityTemplateId: "e_offer", inherits: "e_base" });
    expect([offer?.components.lto, offer?.components.feature, offer?.components.iap]).toEqual([
      expect.anything(),
      expect.anything(),
      undefined,
    ]);
    // The index lists 2, 5 and 1 under LTO. There is no template 5, so it drops out and the others
    // keep their order. The case of the tag doesn't matter.
    expect(manager.getTemplatesByTag("lto").map((template) => template.entityTemplateId)).toEqual([
      "e_offer",
      "e_base",
    ]);
    // 999 has no name in the enum and stays a number as text.
    expect(manager.getTemplateByName("e_base")?.tags).toEqual(["Abstract", "LTO", "999"]);
    expect([manager.resolveEntityName(2), manager.resolveEntityId("e_offer")]).toEqual(["e_offer", 2]);
    // Template 3 has no name in the index. It is stored under "3", can't be found by id, and isn't
    // in the count, which is that of the names.
    expect([manager.getTemplateById(3), manager.has("3"), manager.templateCount]).toEqual([
      undefined,
      true,
      2,
    ]);
  });

  test("that is not there, or not what it says, ends the load", async () => {
    const manager = new ContentManager();
    const start = () => manager.initFromCdn({ cdnUrl: "http://localhost:1" }, "dev", "1.0.9");
    answer = () => new Response("", { status: 404 });
    await expect(start()).rejects.toThrow("Failed to download content set: HTTP 404");
    answer = () => zipped("ContentSet-1.0.8.bytes", new Uint8Array());
    await expect(start()).rejects.toThrow(
      'ContentSet zip missing "ContentSet-1.0.9.bytes" (found: ContentSet-1.0.8.bytes)',
    );
    // This one unpacks with a right checksum and fails only when it is decoded.
    answer = () => zipped("ContentSet-1.0.9.bytes", new TextEncoder().encode("<html>"));
    await expect(start()).rejects.toThrow();
    // Every request gets the damage, so the second reading fails too and its error reaches the
    // caller.
    answer = () => damaged("ContentSet-1.0.9.bytes");
    await expect(start()).rejects.toThrow('"ContentSet-1.0.9.bytes" is damaged');
    expect(manager.loaded).toBe(false);
    expect(asked[0]).toBe("http://localhost:1/Assets/dev/android/ContentSet-1.0.9.zip");
  });
});
