import { motionMs } from "../motion/motionMs";
import { nonreactive, ReactiveValue } from "../reactive";
import { Reports } from "../reports";

export interface ModalOptions {
  /**
   * What a click beside the dialog does: it closes it (default), nothing, or closes it unless a pop-up is
   * open or the dialog is in preset mode.
   */
  backdrop?: true | "static" | "unless-dropdown-or-presetMode";
  /** Escape closes it (default). */
  keyboard?: boolean;
}

export interface ModalRequest {
  name: string;
  data: Record<string, unknown>;
  options: ModalOptions;
}

/** The one open dialog. What it is drawn with tells it when it may close and when it is gone. */
export class OpenModal implements ModalRequest {
  readonly closing = new ReactiveValue(false);
  /** False refuses the closing. */
  mayHide: () => boolean = () => true;
  readonly name: string;
  readonly data: Record<string, unknown>;
  readonly options: ModalOptions;

  constructor(request: ModalRequest) {
    this.name = request.name;
    this.data = request.data;
    this.options = request.options;
  }
}

/** Longer than the closing animation of any dialog. */
const longestClosingMs = 600;

const current = new ReactiveValue<OpenModal | null>(null);
let queued: ModalRequest | null = null;

const now = () => nonreactive(() => current.get());
const isClosing = (modal: OpenModal) => nonreactive(() => modal.closing.get());

/** Models by their ids: they have cycles, and hold what people wrote. */
function named(data: Record<string, unknown>): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(data).flatMap(([key, value]) => {
      if (typeof value === "function") return [];
      if (typeof value !== "object" || value === null) return [[key, value]];
      const { _id, id } = value as { _id?: unknown; id?: unknown };
      return [[key, _id ?? (typeof id === "function" ? id.call(value) : id)]];
    }),
  );
}

function open(request: ModalRequest): void {
  const modal = new OpenModal(request);
  current.set(modal);
  Reports.breadcrumb({
    category: "ui.modal",
    level: "info",
    type: "user",
    message: `Opened "${modal.name}" modal`,
    data: nonreactive(() => named(modal.data)),
  });
}

/** One dialog at a time. A request while one is open is dropped; while one is closing, the latest waits. */
export const Modal = {
  show(name: string, data: Record<string, unknown> = {}, options: ModalOptions = {}): void {
    const request = { name, data, options };
    const modal = now();
    if (!modal) open(request);
    else if (isClosing(modal)) queued = request;
  },

  /** Closes the named dialog, else the open one. */
  hide(_name?: string): void {
    const modal = now();
    if (!modal || isClosing(modal) || !modal.mayHide()) return;
    modal.closing.set(true);
    Reports.breadcrumb({ category: "ui.modal", level: "info", type: "user", message: "Closed modal" });
    // Whatever becomes of the animation, the dialog ends: otherwise none would ever open again.
    setTimeout(() => Modal.finish(modal), motionMs(longestClosingMs));
  },

  /** Reactive; true until the closing animation has ended. */
  visible(): boolean {
    return current.get() !== null;
  },

  current(): OpenModal | null {
    return current.get();
  },

  /** The dialog has gone from the screen. */
  finish(modal: OpenModal): void {
    if (now() !== modal) return;
    current.set(null);
    const next = queued;
    queued = null;
    if (next) open(next);
  },
};
