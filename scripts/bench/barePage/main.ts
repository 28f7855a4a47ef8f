// What the game is built on, in one piece: a page that shows a canvas with one square.
import { signal } from "@preact/signals";
import { Game, Scene } from "phaser";
import { h, render } from "preact";
import { Scene as DiceScene, OrthographicCamera, WebGLRenderer } from "three";

class Square extends Scene {
  create() {
    this.add.rectangle(100, 100, 100, 100, 0x2b79bb);
  }
}

const isDrawn = signal(false);
const Page = () => isDrawn.value && h("button", { type: "button", "aria-label": "Home" }, "Home");

render(h(Page, null), document.getElementById("app")!);
new WebGLRenderer().render(new DiceScene(), new OrthographicCamera());
new Game({ parent: document.body, scene: Square }).events.once("postrender", () => {
  isDrawn.value = true;
});
