import { useLayoutEffect, useState } from "react";

/** An `AbortSignal` that ends with the component. */
export function useLifetime(): AbortSignal {
  const [lifetime] = useState(() => ({ controller: new AbortController(), present: false }));
  useLayoutEffect(() => {
    lifetime.present = true;
    return () => {
      lifetime.present = false;
      // React may take a component out and put it straight back.
      queueMicrotask(() => {
        if (!lifetime.present) lifetime.controller.abort();
      });
    };
  }, [lifetime]);
  return lifetime.controller.signal;
}
