/*
 * Passes usage events to Amplitude, which is imported only when a first call needs it. `start`
 * merely stores the options that the load later hands to `init`, so it has to be called before
 * anything is sent. Each sending method goes through `tell`, which checks the key and the opt-out.
 */
import { settings } from "../settings/settings";
import { sharedPromise } from "../timing/sharedPromise";

type Client = typeof import("@amplitude/analytics-browser");
type Properties = Record<string, unknown>;

const flushInterval = 2000;

let start = { appVersion: "", serverUrl: "" };
let optedOut = false;

const load = sharedPromise(async (): Promise<Client> => {
  const client = await import("@amplitude/analytics-browser");
  await client.init(settings.analyticsKey, {
    ...start,
    flushIntervalMillis: flushInterval,
    autocapture: false,
    // It would ask the service itself.
    remoteConfig: { fetchRemoteConfig: false },
  }).promise;
  // Events wait up to `flushInterval` before they are sent. A beacon can outlive the page, where
  // an ordinary request may be cut off.
  window.addEventListener("pagehide", () => {
    client.setTransport("beacon");
    client.flush();
  });
  return client;
});

/** Sends usage events. Without a key no library is loaded and nothing leaves the page. */
export const UsageClient = {
  start(options: { appVersion: string; serverUrl: string }): void {
    start = options;
  },

  send: (event: string, properties?: Properties) => tell((client) => client.track(event, properties)),

  setUser: (id?: string) => tell((client) => client.setUserId(id)),

  setUserProperties: (properties: Properties) =>
    tell((client) => {
      const identity = new client.Identify();
      for (const [name, value] of Object.entries(properties)) identity.set(name, value as string);
      client.identify(identity);
    }),

  /** For the rest of the page's life. */
  optOut(): void {
    optedOut = true;
  },
};

async function tell(say: (client: Client) => void): Promise<void> {
  if (!settings.analyticsKey || optedOut) return;
  const client = await load();
  // Asked again, since the opt-out may have come while the library was loading.
  if (!optedOut) say(client);
}
