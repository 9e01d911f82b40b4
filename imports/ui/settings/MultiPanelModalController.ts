import type { ComponentType } from "react";
import { nonreactive, ReactiveValue } from "../../../platform/reactive";

/** One screen of a stacked dialog. */
export interface ScreenPanel<Props extends object = any> {
  component: ComponentType<Props>;
  props?: Props;
  /** Shown in the dialog's top bar. */
  title?: string;
}

/** Which of a stack of screens a settings dialog shows. Screens stepped back from stay until another is opened. */
export class MultiPanelModalController {
  private readonly stack: ReactiveValue<readonly ScreenPanel[]>;
  private readonly index = new ReactiveValue(0);
  private readonly view = new ReactiveValue<unknown>(undefined);

  private constructor(root: ScreenPanel) {
    this.stack = new ReactiveValue<readonly ScreenPanel[]>([root]);
  }

  /** The dialog's host makes one and hands it to `MultiPanelModal`; inside, `useMultiPanelModal` finds it. */
  static create(root: ScreenPanel): MultiPanelModalController {
    return new MultiPanelModalController(root);
  }

  screens(): readonly ScreenPanel[] {
    return this.stack.get();
  }

  activeScreenIndex(): number {
    return this.index.get();
  }

  activeScreen(): ScreenPanel {
    return this.screens()[this.activeScreenIndex()]!;
  }

  /** Names a secondary view of the active screen. */
  subview(): unknown {
    return this.view.get();
  }

  canZoomOut(): boolean {
    return this.activeScreenIndex() > 0 || !!this.subview();
  }

  zoomInto(screen: ScreenPanel | ComponentType): void {
    const panel = "component" in screen ? screen : { component: screen };
    const next = this.now(() => this.activeScreenIndex()) + 1;
    this.index.set(next);
    this.stack.set([...this.now(() => this.screens()).slice(0, next), panel]);
  }

  zoomOut(): void {
    if (this.now(() => this.subview())) this.view.set(undefined);
    else this.index.set(Math.max(0, this.now(() => this.activeScreenIndex()) - 1));
  }

  zoomOutToRoot(): void {
    this.index.set(0);
  }

  setSubview(value?: unknown): void {
    this.view.set(value);
  }

  private now<T>(read: () => T): T {
    return nonreactive(read);
  }
}
