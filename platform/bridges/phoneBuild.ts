import { device } from "../device";
import { ReactiveValue } from "../reactive";
import { deviceReady } from ".";

export interface PhoneBuild {
  packageName?: string;
}

const build = new ReactiveValue<PhoneBuild | undefined>(undefined);
let asked = false;

/** What the phone app says of itself, once it has been asked. Elsewhere there is nothing. */
export function phoneBuild(): PhoneBuild | undefined {
  if (!asked && device().isPhoneApp) {
    asked = true;
    void deviceReady().then(({ nativeExtras }) =>
      nativeExtras?.getBuildInfo?.(
        undefined,
        (answer) => build.set(answer as PhoneBuild),
        () => {},
      ),
    );
  }
  return build.get();
}

export const isMobileBeta = (): boolean | undefined => phoneBuild()?.packageName?.includes("beta");
