// What the game is built on, in one piece and with nothing in it.
import { signal } from "@preact/signals";
import { Game, Scene } from "phaser";
import { h, render } from "preact";
import { Scene as DiceScene, OrthographicCamera, WebGLRenderer } from "three";

const title = signal("Bare page");
render(h("h1", null, title), document.body);
new Game({ parent: document.body, scene: Scene });
new WebGLRenderer().render(new DiceScene(), new OrthographicCamera());
