// npm start: the built game with its local backend. npm run dev: the same from the sources, with hot reload.
import { hostname } from "node:os";
import { prepare } from "./prepare.mjs";

prepare();
const { build, createServer, preview } = await import("vite");

const place = {
  port: Number(process.env.PORT) || 4170,
  host: process.argv.includes("--host"),
  allowedHosts: [hostname(), `${hostname()}.local`],
};
let server;
if (process.argv.includes("--dev")) {
  server = await createServer({ server: place });
  await server.listen();
} else {
  await build({ logLevel: "warn" });
  server = await preview({ preview: place });
}
const { local, network } = server.resolvedUrls;
console.log(`\nVennmoor is open at ${local[0]}  (Ctrl+C ends it)`);
for (const address of network) console.log(`For other devices in your network: ${address}`);
console.log();
