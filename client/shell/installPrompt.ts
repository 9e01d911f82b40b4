/*
 * Catches the browser's install event and keeps it in a reactive value, so that whatever reads the
 * offer reactively follows its arrival and its use.
 */
import { ToastAlert } from "../../platform/dialogs";
import { afterFlush, nonreactive, ReactiveValue } from "../../platform/reactive";
import { router } from "../../platform/router";

interface InstallPromptEvent extends Event {
  prompt(): Promise<unknown>;
}

const deferred = new ReactiveValue<InstallPromptEvent | undefined>(undefined);

/** The browser's offer to install the application, kept until somebody asks for it. */
export const installPrompt = {
  start(): void {
    window.addEventListener("beforeinstallprompt", (event) => {
      // Keeps the browser from showing its own prompt, which leaves the event to be prompted
      // later.
      event.preventDefault();
      deferred.set(event as InstallPromptEvent);
    });
    window.addEventListener("appinstalled", () => {
      router.go("/app");
      afterFlush(() => ToastAlert.alert("Quaver Mill has been installed to your device!", "success"));
    });
  },

  deferredChromePrompt: (): Event | undefined => deferred.get(),

  showDeferredChromePrompt(): void {
    // The untracked read keeps a calling computation from rerunning when the offer is cleared
    // below.
    void nonreactive(() => deferred.get())?.prompt();
    deferred.set(undefined);
  },
};
