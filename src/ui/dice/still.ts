/*
 * Draws single dice off the page and returns them as PNG addresses. The renderer is shared and
 * gets the size of the current request before the model is awaited, so calls to `renderOne` must
 * not overlap: a second one would resize it under the first. Whoever runs them ends with
 * `releaseRenderer`, and the next picture then makes a new one.
 */
import { AmbientLight, DirectionalLight, Group, OrthographicCamera, Scene, WebGLRenderer } from "three";
import { loadDice, releaseModel, type StillRequest } from "./model";

let sharedRenderer: WebGLRenderer | null = null;

function getRenderer(size: number): WebGLRenderer {
  sharedRenderer ??= new WebGLRenderer({ alpha: true, antialias: true, preserveDrawingBuffer: true });
  sharedRenderer.setClearColor(0x000000, 0);
  sharedRenderer.setPixelRatio(Math.min(devicePixelRatio, 3));
  sharedRenderer.setSize(size, size);
  return sharedRenderer;
}

export function releaseRenderer(): void {
  sharedRenderer?.dispose();
  // Browsers allow few graphics contexts at a time; this gives it up at once instead of at some
  // later garbage collection.
  sharedRenderer?.forceContextLoss();
  sharedRenderer = null;
}

/** A die from above, as the address of a PNG. */
export async function renderOne(request: StillRequest): Promise<string> {
  const renderer = getRenderer(request.size);
  // The view is 2.4 units wide and the die one, so in a picture of 48 pixels it takes about 20.
  const camera = new OrthographicCamera(-1.2, 1.2, 1.2, -1.2, 0.1, 200);
  camera.position.set(0, 50, 6);
  // The camera looks almost straight down, where the usual upward y would hardly tell which way is
  // up.
  camera.up.set(0, 0, -1);
  camera.lookAt(0, 0, 0);
  const anisotropy = renderer.capabilities.getMaxAnisotropy();
  const turned = new Group().add(await loadDice(request.modelUrl, request, anisotropy));
  // The quarter turn brings the side that faced -z up to the camera.
  turned.rotation.x = Math.PI / 2;
  const scene = new Scene().add(new AmbientLight("white", 0.7), turned);
  scene.add(lightFrom(1, 0, 20, -3), lightFrom(2, 0, 30, -3), lightFrom(1.2, 0, 5, -20));
  renderer.render(scene, camera);
  releaseModel(scene);
  return renderer.domElement.toDataURL("image/png");
}

export function lightFrom(strength: number, x: number, y: number, z: number): DirectionalLight {
  const light = new DirectionalLight("white", strength);
  light.position.set(x, y, z);
  return light;
}
