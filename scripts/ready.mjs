// The first half of those commands whose second half needs packages, message classes or content.
import { prepare } from "./prepare.mjs";

prepare();
