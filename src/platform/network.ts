import { device } from "./device";

export interface NetworkStatus {
  connected: boolean;
  connectionType: string;
}

export interface NetworkService {
  getStatus(): Promise<NetworkStatus>;
  /** Lasts for the life of the page. */
  onChange(listener: (status: NetworkStatus) => void): Promise<void>;
}

const plugin = () => import("@capacitor/network");

const nativeNetwork: NetworkService = {
  getStatus: async () => (await plugin()).Network.getStatus(),
  onChange: async (listener) => {
    await (await plugin()).Network.addListener("networkStatusChange", listener);
  },
};

const browserStatus = (): NetworkStatus => ({
  connected: navigator.onLine,
  connectionType: navigator.onLine ? "unknown" : "none",
});

const browserNetwork: NetworkService = {
  getStatus: async () => browserStatus(),
  onChange: async (listener) => {
    for (const event of ["online", "offline"]) addEventListener(event, () => listener(browserStatus()));
  },
};

export const network: NetworkService = { ...(device.isNative ? nativeNetwork : browserNetwork) };
