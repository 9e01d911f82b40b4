import type { ReactNode } from "react";

/** One widget with its name as in the code. */
export function Sample({ name, children }: { name: string; children: ReactNode }): ReactNode {
  return (
    <section className="widgetsPage-sample">
      <h2>{name}</h2>
      <div>{children}</div>
    </section>
  );
}
