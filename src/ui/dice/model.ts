import {
  Box3,
  type Group,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  SRGBColorSpace,
  type Texture,
  TextureLoader,
  Vector3,
} from "three";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";

/** How a die looks: a texture goes before a colour, and without either the model keeps its own look. */
export interface DiceLook {
  textureUrl?: string;
  bodyColor?: string;
  dotsTextureUrl?: string;
  dotsColor?: string;
}

export interface StillRequest extends DiceLook {
  modelUrl: string;
  /** Edge in layout pixels. */
  size: number;
}

const loader = new GLTFLoader();
const models = new Map<string, Group>();

/** A fresh copy of the model, which is loaded once. */
async function loadGLTF(url: string): Promise<Group> {
  const model = models.get(url) ?? (await loader.loadAsync(url)).scene;
  models.set(url, model);
  return model.clone();
}

/** Nothing when there is no such picture: the die then takes its colour. */
async function loadTexture(url: string | undefined, anisotropy: number): Promise<Texture | undefined> {
  if (!url) return undefined;
  try {
    const texture = await new TextureLoader().loadAsync(url);
    texture.colorSpace = SRGBColorSpace;
    texture.anisotropy = anisotropy;
    return texture;
  } catch {
    return undefined;
  }
}

/** The die in its look, one unit large and in the middle. */
export async function loadDice(modelUrl: string, look: DiceLook, anisotropy: number): Promise<Group> {
  const [model, body, dots] = await Promise.all([
    loadGLTF(modelUrl),
    loadTexture(look.textureUrl, anisotropy),
    loadTexture(look.dotsTextureUrl, anisotropy),
  ]);
  if (body) body.flipY = false;
  const materials: Record<string, Material | undefined> = {
    Cube: createMaterial("Cube", body, look.bodyColor),
    Dots: createMaterial("Dots", dots, look.dotsColor),
  };
  for (const mesh of meshesOf(model))
    mesh.material = materials[(mesh.material as Material).name] ?? mesh.material;
  centre(model);
  return model;
}

function createMaterial(name: string, map?: Texture, color?: string): Material | undefined {
  if (map) return new MeshStandardMaterial({ name, map, metalness: 0, roughness: 0.7 });
  return color ? new MeshStandardMaterial({ name, color, metalness: 0, roughness: 0.7 }) : undefined;
}

function centre(model: Group): void {
  const size = new Box3().setFromObject(model).getSize(new Vector3());
  const largest = Math.max(size.x, size.y, size.z);
  if (largest > 0) model.scale.divideScalar(largest);
  model.position.sub(new Box3().setFromObject(model).getCenter(new Vector3()));
}

/** Renderers keep their part of whatever they have drawn until it is told to go. Who still shows it, makes it anew. */
export function releaseModel(model: Object3D): void {
  for (const { geometry, material } of meshesOf(model)) {
    geometry.dispose();
    for (const each of [material].flat()) {
      (each as MeshStandardMaterial).map?.dispose();
      each.dispose();
    }
  }
}

export function meshesOf(model: Object3D): Mesh[] {
  const meshes: Mesh[] = [];
  model.traverse((object) => {
    if (object instanceof Mesh) meshes.push(object);
  });
  return meshes;
}
