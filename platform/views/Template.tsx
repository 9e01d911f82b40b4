import { Component, useLayoutEffect } from "react";
import type { ComponentType, ReactNode } from "react";
import { ReactiveValue } from "../reactive";
import { Reports } from "../reports";
import { settings } from "../settings";
import { view } from "./view";

type Props = Record<string, unknown>;

const templates = new Map<string, ComponentType<Props>>();

/** Registers what screens, dialogs and menus are opened by. */
export function defineTemplate<P extends object>(name: string, component: ComponentType<P>): void {
  templates.set(name, component as unknown as ComponentType<Props>);
}

/** Loads the component when it is first drawn. A failed load offers another try. */
export function defineLazyTemplate<P extends object>(
  name: string,
  load: () => Promise<{ default: ComponentType<P> }>,
): void {
  const loaded = new ReactiveValue<{ component?: ComponentType<P>; failed?: true }>({});
  let started = false;
  const start = () => {
    started = true;
    loaded.set({});
    load().then(
      (module) => loaded.set({ component: module.default }),
      (error: unknown) => {
        Reports.exception(error);
        loaded.set({ failed: true });
      },
    );
  };
  defineTemplate(
    name,
    view((props: P) => {
      const { component: Loaded, failed } = loaded.get();
      useLayoutEffect(() => {
        if (!started) start();
      }, []);
      if (Loaded) return <Loaded {...props} />;
      if (!failed) return null;
      return (
        <div className="template-error" role="alert">
          <p>This part couldn’t be loaded.</p>
          <button type="button" className="btn btn-secondary" onClick={start}>
            Try again
          </button>
        </div>
      );
    }),
  );
}

export function hasTemplate(name: string): boolean {
  return templates.has(name);
}

/** Draws a template by its name, with `data` as its props. An unknown name draws nothing. */
export function Template({ name, data = {} }: { name: string; data?: object }): ReactNode {
  const Named = templates.get(name);
  if (!Named) {
    if (!settings.build) console.warn(`There is no template "${name}"`);
    return null;
  }
  return (
    <Boundary key={name}>
      <Named {...data} />
    </Boundary>
  );
}

/** An exception while drawing leaves a short notice in its place; the rest of the page lives. */
class Boundary extends Component<{ children: ReactNode }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError(): { failed: boolean } {
    return { failed: true };
  }

  override componentDidCatch(error: unknown): void {
    Reports.exception(error);
  }

  override render(): ReactNode {
    if (!this.state.failed) return this.props.children;
    return (
      <p className="template-error" role="alert">
        Sorry, this part of the page can’t be shown.
      </p>
    );
  }
}
