// npm start: the built game with its local backend. npm run dev: the same from the sources, with hot reload.
import { prepare } from "./prepare.mjs";

prepare();
const { build, createServer, preview } = await import("vite");

const port = Number(process.env.PORT) || 4170;
let server;
if (process.argv.includes("--dev")) {
  server = await createServer({ server: { port } });
  await server.listen();
} else {
  await build({ logLevel: "warn" });
  server = await preview({ preview: { port } });
}
console.log(`\nVennmoor is open at ${server.resolvedUrls.local[0]}  (Ctrl+C ends it)\n`);
