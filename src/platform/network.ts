import { device } from "./device";

export interface NetworkStatus {
  connected: boolean;
  connectionType: string;
}

export interface NetworkService {
  /** What the web view itself knows. Not every one tells the type. */
  peek(): NetworkStatus;
  /** What only pleases the eye would hold up what the player waits for. Not every web view can tell. */
  isSlow(): boolean;
  getStatus(): Promise<NetworkStatus>;
  /** Lasts for the life of the page. */
  onChange(listener: (status: NetworkStatus) => void): Promise<void>;
}

const plugin = () => import("@capacitor/network");

function peek(): NetworkStatus {
  const { onLine, connection } = navigator as Navigator & { connection?: { type?: string } };
  return { connected: onLine, connectionType: onLine ? (connection?.type ?? "unknown") : "none" };
}

function isSlow(): boolean {
  const { connection } = navigator as Navigator & { connection?: { effectiveType?: string } };
  return /2g|3g/.test(connection?.effectiveType ?? "");
}

const nativeNetwork: NetworkService = {
  peek,
  isSlow,
  getStatus: async () => (await plugin()).Network.getStatus(),
  onChange: async (listener) => {
    await (await plugin()).Network.addListener("networkStatusChange", listener);
  },
};

const browserNetwork: NetworkService = {
  peek,
  isSlow,
  getStatus: async () => peek(),
  onChange: async (listener) => {
    for (const event of ["online", "offline"]) addEventListener(event, () => listener(peek()));
  },
};

export const network: NetworkService = { ...(device.isNative ? nativeNetwork : browserNetwork) };
