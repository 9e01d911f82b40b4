/*
 * Hands user identity, properties and events to UsageClient, and sends its rejected promises to
 * Reports.
 */
import { nonreactive } from "../../platform/reactive";
import { Reports } from "../../platform/reports/Reports";
import { UsageClient } from "../../platform/reports/UsageClient";
import { currentVersion } from "../../types/currentVersion";
import { userIsBeingImpersonated } from "../user/userIsBeingImpersonated";

/** The one way to the usage statistics. Nothing here throws; what fails is reported. */
export const Analytics = {
  init(): void {
    UsageClient.start({ appVersion: currentVersion, serverUrl: location.origin + "/a2" });
  },

  setUserId(id?: string): void {
    UsageClient.setUser(id).catch(Reports.exception);
  },

  setUserProperties(properties: Record<string, unknown>): void {
    UsageClient.setUserProperties(properties).catch(Reports.exception);
  },

  trackEvent(name: string, properties: Record<string, unknown> = {}): void {
    // Read without tracking, so that an autorun which sends an event doesn't rerun when
    // impersonation changes. During impersonation the client is opted out and the event dropped,
    // so it isn't counted as the user's.
    if (nonreactive(() => userIsBeingImpersonated.get())) {
      UsageClient.optOut();
      return;
    }
    // The optional chaining lets this run where import.meta has no env.
    if (import.meta.env?.MODE === "development") console.log(`[Event] ${name} ${JSON.stringify(properties)}`);
    UsageClient.send(name, properties).catch(Reports.exception);
  },
};
