/*
 * Shows what opens above a page or moves within it: dropdowns, tooltips, dialogs, toasts, a
 * floating window, transitions and sortable rows. Simple cases call the platform straight from a
 * click, while those with state have small components of their own. The dialog with several panels
 * is registered as a template when the module loads and is opened by that name; its top bar and
 * its screens work on one shared controller.
 */
import { useState } from "react";
import type { ReactNode } from "react";
import { FloatingWindow } from "../../imports/ui/FloatingWindow";
import { Icon } from "../../imports/ui/icons/Icon";
import { MultiPanelModal, useMultiPanelModal } from "../../imports/ui/settings/MultiPanelModal";
import { MultiPanelModalController } from "../../imports/ui/settings/MultiPanelModalController";
import { Dialogs, markup, Modal, ToastAlert } from "../../platform/dialogs";
import type { ToastType } from "../../platform/dialogs";
import { DialogFrame } from "../../platform/dialogs/ui";
import { fade, slideFade, Transition } from "../../platform/motion";
import { sortable } from "../../platform/motion/sortable";
import { Dropdown, PopupDropdown, tooltip, useDropdown } from "../../platform/popups";
import { ReactiveValue } from "../../platform/reactive";
import { defineTemplate, useAction, view } from "../../platform/views";
import { Sample } from "./Sample";

/**
 * Each entry is the key, the caption and the argument of its button. The compiler rejects unknown
 * types here but doesn't notice a missing one, so a new ToastType has to be added by hand.
 */
const toastTypes: ToastType[] = ["default", "success", "info", "warning", "danger"];

/**
 * A function that returns an element, not a component. The button has no click handler, because
 * opening is left to the Dropdown or PopupDropdown that receives it.
 */
const button = (caption: string) => (
  <button type="button" className="btn btn-secondary">
    {caption}
  </button>
);

/**
 * The dialogs are started with void because their answers aren't used: confirming the deletion of
 * the song deletes nothing.
 */
export function OverlaySamples(): ReactNode {
  // The ref binds the tooltip to the Undo button. That button shows only an icon, so it needs its
  // aria-label as well.
  const tip = useAction(tooltip, { content: "Undo (Ctrl+Z)" });
  return (
    <>
      <Sample name="Dropdown, PopupDropdown, tooltip">
        <div className="widgetsPage-row">
          <Dropdown trigger={button("Settings")} role="group" label="Settings">
            <p className="p-2">Anything can stand here.</p>
            <CloseButton />
          </Dropdown>
          <PopupDropdown
            button={button("Menu")}
            placement="bottom-start"
            label="Section"
            menu={<MenuItems names={["Duplicate", "Move up", "Delete"]} />}
          />
          <button type="button" className="btn btn-secondary" ref={tip} aria-label="Undo">
            <Icon id="undo-icon" size={20} />
          </button>
        </div>
      </Sample>
      <Sample name="Dialogs, Modal, MultiPanelModal">
        <div className="widgetsPage-row">
          <button
            type="button"
            className="btn btn-secondary"
            onClick={() => void Dialogs.alert({ title: "Saved", message: "The song is in your library." })}
          >
            alert
          </button>
          <button
            type="button"
            className="btn btn-secondary"
            onClick={() =>
              void Dialogs.confirm({
                title: "Delete this song?",
                message: markup`<b>${"Salt Creek"}</b> can’t be brought back.`,
                buttons: [
                  { label: "Delete", style: "danger" },
                  { label: "Cancel", style: "secondary" },
                ],
              })
            }
          >
            confirm
          </button>
          <button
            type="button"
            className="btn btn-secondary"
            onClick={() => void Dialogs.prompt({ title: "Name of the list", value: "Jam" })}
          >
            prompt
          </button>
          <button
            type="button"
            className="btn btn-secondary"
            onClick={() => Modal.show("stackedSample", {}, { keyboard: false })}
          >
            MultiPanelModal
          </button>
        </div>
      </Sample>
      <Sample name="ToastAlert">
        <div className="widgetsPage-row">
          {toastTypes.map((type) => (
            <button
              key={type}
              type="button"
              className="btn btn-secondary"
              onClick={() => ToastAlert.alert("Your changes have been saved.", type)}
            >
              {type}
            </button>
          ))}
        </div>
      </Sample>
      <Windows />
      <Transitions />
      <Rows />
    </>
  );
}

/**
 * The button has no handler. Its class dropdown-close is all that sets it apart for the Dropdown
 * around it, so keep the class when changing the looks.
 */
function CloseButton(): ReactNode {
  return (
    <button type="button" className="dropdown-close" aria-label="Close settings">
      ×
    </button>
  );
}

/**
 * Has to be rendered inside a dropdown, as useDropdown supplies the one to close. An item does
 * nothing but close it. The names double as keys and must therefore differ.
 */
function MenuItems({ names }: { names: string[] }): ReactNode {
  const dropdown = useDropdown();
  return names.map((name) => (
    <button key={name} type="button" role="menuitem" className="dropdown-item" onClick={dropdown.close}>
      {name}
    </button>
  ));
}

/**
 * Lives in the module rather than in a component, so the window's state outlasts a remount of the
 * samples and is shared by all instances.
 */
const isWindowOpen = new ReactiveValue(false);

/**
 * Doesn't read isWindowOpen while rendering; it passes FloatingWindow a function that does. The
 * button and the close handler only set the value.
 */
function Windows(): ReactNode {
  return (
    <Sample name="FloatingWindow">
      <button type="button" className="btn btn-secondary" onClick={() => isWindowOpen.set(true)}>
        Open
      </button>
      <FloatingWindow
        title="Help"
        shouldBeVisible={() => isWindowOpen.get()}
        closeClickHandler={() => isWindowOpen.set(false)}
        showBack
        showSearch
        popoutUrl="/help"
        horizontallyResizable
      >
        <p className="p-4">It lies above the page and leaves it alone. Drag its title, or its sides.</p>
      </FloatingWindow>
    </Sample>
  );
}

/**
 * Both transitions follow one flag, so the two types can be compared side by side. The Transition
 * elements stay mounted and only their child turns into false; if they were removed along with it,
 * nothing would be left to animate the leaving.
 */
function Transitions(): ReactNode {
  const [shown, setShown] = useState(true);
  return (
    <Sample name="Transition">
      <button type="button" className="btn btn-secondary" onClick={() => setShown(!shown)}>
        {shown ? "Hide" : "Show"}
      </button>
      <div className="w-full">
        <Transition type={slideFade}>{shown && <p className="alert">slideFade</p>}</Transition>
        <Transition type={fade}>{shown && <p className="mt-2 alert">fade</p>}</Transition>
      </div>
    </Sample>
  );
}

function Rows(): ReactNode {
  const [names, setNames] = useState(["Salt Creek", "Red Haired Boy", "Old Joe Clark"]);
  // onEnd passes the new order directly to setNames, so the data-id of each row has to be the name
  // itself. Moving the last row to the top gives Old Joe Clark, Salt Creek, Red Haired Boy. The
  // names are also the React keys, which lets a row keep its element when the order changes, so no
  // name may occur twice.
  const list = useAction(sortable, { handle: ".row-handle", onEnd: setNames });
  return (
    <Sample name="sortable">
      <ul className="w-full" ref={list} aria-label="Songs">
        {names.map((name) => (
          <li key={name} data-id={name} className="flex min-h-11 items-center gap-3">
            <span className="row-handle cursor-grab">
              <Icon id="row-drag-handle" size={24} />
            </span>
            {name}
          </li>
        ))}
      </ul>
    </Sample>
  );
}

const StackedSample = (): ReactNode => {
  // Created in the state initializer, so one controller lasts as long as the dialog is mounted.
  // Created during each render, it would forget which screens were zoomed into.
  const [controller] = useState(() =>
    MultiPanelModalController.create({ component: RootScreen, title: "Band Settings" }),
  );
  return (
    <DialogFrame aria-label="Band Settings">
      <div className="modal-content">
        <MultiPanelModal controller={controller} topnav={<TopNav controller={controller} />} />
      </div>
    </DialogFrame>
  );
};

// Runs on import, and the name must match the one given to Modal.show. It has to stand below
// StackedSample, a const that can't be read before its definition; TopNav may follow later because
// it is read only when the dialog renders.
defineTemplate("stackedSample", StackedSample);

/**
 * The controller stays the same object while its active screen changes, so the props alone give no
 * reason to render again; that is left to view. Back is shown only while canZoomOut holds, so
 * zoomOut isn't offered on a screen with nothing behind it.
 */
const TopNav = view(({ controller }: { controller: MultiPanelModalController }) => (
  <header className="modal-header">
    {controller.canZoomOut() && (
      <button type="button" className="btn btn-secondary" onClick={() => controller.zoomOut()}>
        <Icon id="back-chevron" /> Back
      </button>
    )}
    <h2 className="modal-title">{controller.activeScreen().title}</h2>
    <button type="button" className="modal-close" aria-label="Close" onClick={() => Modal.hide()}>
      ×
    </button>
  </header>
));

/**
 * Gets the controller from the MultiPanelModal around it, so it can't stand alone. Each button
 * zooms into the same component with another length: Guitar gets 3 lines, Bass 12 and Mandolin 21,
 * which shows panels of very different heights.
 */
function RootScreen(): ReactNode {
  const controller = useMultiPanelModal();
  return (
    <div className="modal-body">
      {["Guitar", "Bass", "Mandolin"].map((title, index) => (
        <button
          key={title}
          type="button"
          className="btn btn-secondary"
          onClick={() =>
            controller.zoomInto({ component: InstrumentScreen, props: { lines: 3 + 9 * index }, title })
          }
        >
          {title}
        </button>
      ))}
    </div>
  );
}

/**
 * lines comes from the props given to zoomInto. Its button opens a confirmation while the modal is
 * still open, which shows one dialog stacked on another; the answer is ignored, so nothing is
 * removed.
 */
function InstrumentScreen({ lines }: { lines: number }): ReactNode {
  return (
    <div className="modal-body">
      {Array.from({ length: lines }, (_, line) => (
        <p key={line}>Setting {line + 1}</p>
      ))}
      <button
        type="button"
        className="btn btn-danger"
        onClick={() => void Dialogs.confirm({ title: "Remove the instrument?", small: true })}
      >
        Remove
      </button>
    </div>
  );
}
