/**
 * Puts a stand-in behind a device service, for tests and previews. Every adapter of this folder is a plain
 * object whose members are looked up at each call. Returns the way back.
 */
export function replaceService<T extends object>(service: T, standIn: Partial<T>): () => void {
  const original = { ...service };
  Object.assign(service, standIn);
  return () => Object.assign(service, original);
}
