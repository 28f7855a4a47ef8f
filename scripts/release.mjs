// npm run release: the website for players, in dist/ or where --outDir says.
import { prepare, run } from "./prepare.mjs";

prepare();
run("npx", ["vite", "build", "--mode", "release", ...process.argv.slice(2)]);
