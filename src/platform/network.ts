import { device } from "./device";

export interface NetworkStatus {
  connected: boolean;
  connectionType: string;
}

export interface NetworkService {
  /** What the web view itself knows. Not every one tells the type. */
  peek(): NetworkStatus;
  getStatus(): Promise<NetworkStatus>;
  /** Lasts for the life of the page. */
  onChange(listener: (status: NetworkStatus) => void): Promise<void>;
}

const plugin = () => import("@capacitor/network");

function peek(): NetworkStatus {
  const { onLine, connection } = navigator as Navigator & { connection?: { type?: string } };
  return { connected: onLine, connectionType: onLine ? (connection?.type ?? "unknown") : "none" };
}

const nativeNetwork: NetworkService = {
  peek,
  getStatus: async () => (await plugin()).Network.getStatus(),
  onChange: async (listener) => {
    await (await plugin()).Network.addListener("networkStatusChange", listener);
  },
};

const browserNetwork: NetworkService = {
  peek,
  getStatus: async () => peek(),
  onChange: async (listener) => {
    for (const event of ["online", "offline"]) addEventListener(event, () => listener(peek()));
  },
};

export const network: NetworkService = { ...(device.isNative ? nativeNetwork : browserNetwork) };
