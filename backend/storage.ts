import { gameFolder, readAccount, requireGame } from "./accounts";
import { Refusal, recordsOf, type Service, serviceOf, textOf } from "./service";
import { DAY, secondsOf, type World } from "./world";

const METHODS = { Get: "GET", Post: "PUT" } as const;

/** Hands out signed addresses, each for one kind of access to one blob of the caller. */
export function storageService(world: World): Service {
  return serviceOf({
    GenerateSignedUrl(body, { origin }) {
      const { accountId, gameId } = requireGame(world, body);
      const expiresOn = secondsOf(world) + DAY;
      const urls = recordsOf(body, "RequestedUrls").map((wanted) => {
        const action = textOf(wanted, "Action");
        if (!(action === "Get" || action === "Post")) throw new Refusal();
        const blobName = textOf(wanted, "BlobName");
        const blobId = textOf(wanted, "BlobId");
        const grant = world.seal.write(expiresOn, METHODS[action], accountId, gameId, blobName, blobId);
        return {
          Action: action,
          BlobName: blobName,
          BlobId: blobId,
          SubjectId: "",
          FullUrl: `${origin}/blobs?grant=${grant}`,
          ExpiresOn: expiresOn,
          UrlRequestId: textOf(wanted, "UrlRequestId"),
          MetaData: {},
        };
      });
      return { Urls: urls };
    },
  });
}

/**
 * Reads or writes the blob of a signed address. A missing blob is an empty one. A bad grant gives 401 and
 * never 403, which the game takes for "nothing saved yet".
 */
export function accessBlob(
  world: World,
  method: string,
  grant: string,
  content: Buffer,
): { status: number; content?: Buffer } {
  const [granted, accountId, gameId, blobName, blobId] = world.seal.read(grant);
  if (granted !== method || readAccount(world, accountId!)?.deleted !== false) return { status: 401 };
  const folder = `${gameFolder(Number(gameId))}/blobs`;
  const id = JSON.stringify([blobName, blobId]);
  if (method === "GET") return { status: 200, content: world.store.readBytes(folder, id) };
  if (content.length === 0) return { status: 400 };
  world.store.writeBytes(folder, id, content);
  return { status: 200 };
}
