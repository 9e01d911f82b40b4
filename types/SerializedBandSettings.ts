/**
 * A band as it is stored: one flat key for each setting, with the instrument's short code in front
 * ("g_c" is the guitar's style). A missing key and null mean the same: take the next layer's value.
 */
export interface SerializedBandSettings {
  /** The swing that all instruments share. */
  sw?: string | null;
  [key: string]: unknown;
}
