import { nonreactive, ReactiveValue } from "../reactive";
import type { Message } from "./markup";

export interface DialogButton {
  label: string;
  /** As in the class "btn-" and the style. */
  style?: string;
}

export interface DialogOptions {
  title?: Message;
  message?: Message;
  small?: boolean;
  className?: string;
  /** Off unless asked for. */
  closeButton?: boolean;
}

interface AnswerOptions extends DialogOptions {
  /** The one that agrees first; "OK" and "Cancel" by default. */
  buttons?: readonly DialogButton[];
}

export interface PromptOptions extends AnswerOptions {
  value?: string;
  type?: "text" | "email" | "password" | "number";
  maxLength?: number;
}

export interface OpenDialogOptions extends DialogOptions {
  /** A callback that gives false keeps the dialog open. Without buttons, waiting dots are shown. */
  buttons?: readonly (DialogButton & { onClick?(): unknown })[];
}

/** A dialog as the page draws it. */
export interface ShownDialog extends DialogOptions {
  id: number;
  closing: boolean;
  buttons: readonly DialogButton[];
  /** There is a field for an answer. */
  prompt?: Pick<PromptOptions, "value" | "type" | "maxLength">;
  /** The button pressed, with the text of the field; nothing for every other way of closing. */
  answer(button: number | undefined, text: string): void;
}

const ok: DialogButton = { label: "OK", style: "primary" };
const cancel: DialogButton = { label: "Cancel", style: "secondary" };

const shown = new ReactiveValue<readonly ShownDialog[]>([]);
let lastId = 0;

function change(next: (dialogs: readonly ShownDialog[]) => ShownDialog[]): void {
  shown.set(next(nonreactive(() => shown.get())));
}

function show(dialog: Omit<ShownDialog, "id" | "closing">): number {
  const id = ++lastId;
  change((dialogs) => [...dialogs, { ...dialog, id, closing: false }]);
  return id;
}

/** Settles at the choice; the closing animation follows. */
function ask<T>(
  { buttons, ...options }: AnswerOptions,
  defaults: readonly DialogButton[],
  answerOf: (button: number | undefined, text: string) => T,
  prompt?: ShownDialog["prompt"],
): Promise<T> {
  return new Promise((resolve) => {
    const id = show({
      ...options,
      buttons: buttons ?? defaults,
      prompt,
      answer(button, text) {
        resolve(answerOf(button, text));
        Dialogs.close(id);
      },
    });
  });
}

/** Small questions and messages. They may lie over an open `Modal`. */
export const Dialogs = {
  alert: (options: AnswerOptions): Promise<void> => ask(options, [ok], () => undefined),

  /** False for every way of closing but the first button. */
  confirm: (options: AnswerOptions): Promise<boolean> => ask(options, [ok, cancel], (button) => button === 0),

  prompt: ({ value, type, maxLength, ...options }: PromptOptions): Promise<string | null> =>
    ask(options, [ok, cancel], (button, text) => (button === 0 ? text : null), { value, type, maxLength }),

  open({ buttons = [], ...options }: OpenDialogOptions): { close(): void } {
    const id = show({
      ...options,
      buttons,
      answer(button) {
        // Who only shows waiting dots closes the dialog.
        if (buttons.length === 0 && !options.closeButton) return;
        if (button === undefined || buttons[button]?.onClick?.() !== false) Dialogs.close(id);
      },
    });
    return { close: () => Dialogs.close(id) };
  },

  hideAll(): void {
    change((dialogs) => dialogs.map((dialog) => ({ ...dialog, closing: true })));
  },

  close(id: number): void {
    change((dialogs) => dialogs.map((dialog) => (dialog.id === id ? { ...dialog, closing: true } : dialog)));
  },

  /** The dialog has gone from the screen. */
  finish(id: number): void {
    change((dialogs) => dialogs.filter((dialog) => dialog.id !== id));
  },

  shown: (): readonly ShownDialog[] => shown.get(),
};
