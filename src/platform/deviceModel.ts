/**
 * Reads the phone's model and maker through Capacitor's device plugin, which is loaded only when
 * somebody asks.
 */
export interface DeviceModel {
  model: string;
  manufacturer: string;
}

export const deviceModel = {
  async get(): Promise<DeviceModel> {
    const { model, manufacturer } = await (await import("@capacitor/device")).Device.getInfo();
    return { model, manufacturer };
  },
};
