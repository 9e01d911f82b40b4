/** What tests set on the page before it starts. */
export interface TestOptions {
  /** Animations take no time. */
  instant?: boolean;
  /** Device facts to replace. */
  device?: Record<string, boolean>;
  /** Stand-ins for device bridges to load, with their options. */
  bridges?: Record<string, unknown>;
  /** Puts the playing engine on the page as `qmEngine`. */
  engine?: boolean;
}

export function testOptions(): TestOptions {
  return (globalThis as { qmTest?: TestOptions }).qmTest ?? {};
}
