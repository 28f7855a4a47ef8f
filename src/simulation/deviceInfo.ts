export interface DeviceInfo {
  model: string;
  osName: "android" | "ios" | "web";
  ramMB: number;
  manufacturer: string;
  cpuModel: string;
  cpuCores: number | null;
  cpuFreqMhz: number | null;
  screenWidthPx: number | null;
  screenHeightPx: number | null;
  screenDpi: number;
}

const deviceInfo: DeviceInfo | null = null;

/** Nothing until the device was probed: readers have their own defaults. */
export const getDeviceInfo = (): DeviceInfo | null => deviceInfo;
