import { device } from "../platform/device";
import { deviceModel } from "../platform/deviceModel";

interface DeviceInfo {
  model: string;
  manufacturer: string;
  osName: string;
  ramMB: number;
  cpuModel: string;
  cpuCores: number | null;
  cpuFreqMhz: number | null;
  screenWidthPx: number | null;
  screenHeightPx: number | null;
  screenDpi: number;
}

let deviceInfo: DeviceInfo | null = null;

/** Null until the device is probed, which no step of the start does. Readers have their own defaults. */
export const getDeviceInfo = (): DeviceInfo | null => deviceInfo;

/** What the browser tells, and the model where the device names it. */
export async function initDeviceInfo(): Promise<void> {
  const {
    deviceMemory = 2,
    hardwareConcurrency,
    platform,
  } = navigator as Navigator & { deviceMemory?: number };
  const { devicePixelRatio: ratio = 1, screen } = globalThis;
  const { model, manufacturer } = await deviceModel.get().catch(() => ({ model: "", manufacturer: "" }));
  deviceInfo = {
    model: model || platform || device.userAgent,
    manufacturer,
    osName: osNameOf(device.userAgent),
    ramMB: Math.round(deviceMemory * 1024),
    cpuModel: "",
    cpuCores: hardwareConcurrency ?? null,
    cpuFreqMhz: null,
    screenWidthPx: screen ? Math.round(screen.width * ratio) : null,
    screenHeightPx: screen ? Math.round(screen.height * ratio) : null,
    screenDpi: Math.round(96 * ratio),
  };
}

function osNameOf(userAgent: string): string {
  if (/android/i.test(userAgent)) return "android";
  return /iphone|ipad|ipod/i.test(userAgent) ? "ios" : "web";
}
