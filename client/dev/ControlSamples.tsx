/*
 * Renders samples of buttons, switches, tabs, list boxes, number inputs, menu rows and text
 * fields, grouped under the names of the components they show. ControlSamples lays them out, and
 * controls that need a value get it from small components further down, which keep it in their own
 * state. Some samples are there for their special cases: disabled, undecided, fractional or
 * without a value.
 */
import { useState } from "react";
import type { ReactNode } from "react";
import { Accordion, AccordionItem } from "../../imports/ui/Accordion";
import { autosizingTextarea } from "../../imports/ui/autosizingTextarea";
import { DisableableButton } from "../../imports/ui/DisableableButton";
import { HelpCircleTooltip } from "../../imports/ui/HelpCircleTooltip";
import { MenuToggleRow } from "../../imports/ui/MenuToggleRow";
import { ScalarInput } from "../../imports/ui/scalar-inputs/ScalarInput";
import { ScalarInputWithTrimmers } from "../../imports/ui/scalar-inputs/ScalarInputWithTrimmers";
import { SimpleListbox } from "../../imports/ui/SimpleListbox";
import { SmallTextTabs } from "../../imports/ui/SmallTextTabs";
import { ToggleSwitch } from "../../imports/ui/ToggleSwitch";
import { bounded, toNumberOr } from "../../imports/lib/numbers";
import { useAction } from "../../platform/views";
import { Sample } from "./Sample";

/**
 * The first two options carry a description and the third a caption that differs from its name, so
 * that both kinds of extra text occur in the samples.
 */
const voicings = [
  { value: "open", name: "Open chords", description: "Low and ringing" },
  { value: "closed", name: "Closed chords", description: "Tight, up the neck" },
  { value: "mixed", name: "Mixed", caption: "Mixed voicings" },
];

/**
 * Tabs starts with "chords" selected, so that value has to stay in this list.
 */
const tabs = [
  { caption: "Root & Type", value: "chords" },
  { caption: "Bass Note", value: "bass" },
];

/**
 * Holds no state itself. The three Tabs and the two Listbox elements are separate instances, so a
 * choice in one leaves the others as they are.
 */
export function ControlSamples(): ReactNode {
  return (
    <>
      <Sample name="DisableableButton, .btn">
        <div className="widgetsPage-row">
          <DisableableButton classes="btn btn-primary" caption="Save" />
          <DisableableButton classes="btn btn-primary" caption="Save" disabled />
          <DisableableButton classes="btn btn-secondary" caption="Cancel" />
          <DisableableButton classes="btn btn-success" caption="Done" />
          <DisableableButton classes="btn btn-danger" caption="Delete" />
          <button type="button" className="btn-link">
            A link
          </button>
        </div>
      </Sample>
      <Switches />
      <Sample name="SmallTextTabs">
        <Tabs />
        <Tabs look={{ noBackground: true }} />
        <Tabs look={{ juicyShadows: true }} />
      </Sample>
      <Sample name="SimpleListbox">
        <Listbox first="open" />
        <Listbox />
        <SimpleListbox options={voicings} value="mixed" ariaLabel="Voicing, off" disabled />
      </Sample>
      <Numbers />
      <Sample name="MenuToggleRow, HelpCircleTooltip">
        <Row />
        <p>
          Chord previews
          <HelpCircleTooltip html="Plays a <b>strum</b> when you change a chord." />
        </p>
      </Sample>
      <Sample name="Accordion">
        <Accordion>
          <AccordionItem header="How do I change the key?" startExpanded>
            Choose another one from the menu at the top of the song.
          </AccordionItem>
          <AccordionItem header="Can I play without a connection?">
            Yes, once offline mode is installed.
          </AccordionItem>
        </Accordion>
      </Sample>
      <Fields />
    </>
  );
}

function Switches(): ReactNode {
  // Undecided only until the first change: onChange delivers a boolean, and nothing here sets
  // "indeterminate" again. checked compares with true because the string would otherwise count as
  // checked.
  const [state, setState] = useState<boolean | "indeterminate">("indeterminate");
  // Shared by the first and the third switch, so flipping one also moves the other, which shows
  // how a switch follows a value that changes from outside.
  const [on, setOn] = useState(true);
  return (
    <Sample name="ToggleSwitch">
      <div className="widgetsPage-row">
        <ToggleSwitch aria-label="On or off" checked={on} onChange={setOn} />
        <ToggleSwitch
          aria-label="Undecided"
          checked={state === true}
          indeterminate={state === "indeterminate"}
          onChange={setState}
        />
        <ToggleSwitch
          aria-label="With captions"
          drag="follows"
          checked={on}
          onLabel="Twice"
          offLabel="Once"
          onChange={setOn}
        />
      </div>
    </Sample>
  );
}

/**
 * look is spread after the other props, so it would win over one of the same name. Left out, it is
 * undefined, and spreading that adds nothing.
 */
function Tabs({ look }: { look?: { noBackground?: boolean; juicyShadows?: boolean } }): ReactNode {
  const [value, setValue] = useState("chords");
  return (
    <SmallTextTabs aria-label="Part" options={tabs} selectedValue={value} onSelect={setValue} {...look} />
  );
}

/**
 * Without first the state begins as undefined, which shows the list box before anything is chosen;
 * the first choice then gives it a value.
 */
function Listbox({ first }: { first?: string }): ReactNode {
  const [value, setValue] = useState(first);
  return <SimpleListbox options={voicings} value={value} ariaLabel="Voicing" onChange={setValue} />;
}

function Numbers(): ReactNode {
  // Typed text replaces the tempo, with the current one as the fallback, while the trimmers hand
  // over a step to add. Both use the updater form of setTempo, so quick steps build on the latest
  // value instead of the one last rendered. The result is kept within 20 and 200: a step of 5 from
  // 198 would make 203 and ends at 200.
  const [tempo, setTempo] = useState(120);
  // Shared by the second input with trimmers and the plain ScalarInput, so a change in one shows
  // in the other as well.
  const [times, setTimes] = useState(1);
  // The inputs with 4 / 3 and null have fixed values and empty handlers. They show a fraction that
  // has no short decimal form and a value that is missing.
  return (
    <Sample name="ScalarInputWithTrimmers, ScalarInput">
      <ScalarInputWithTrimmers
        value={tempo}
        unit="BPM"
        min={20}
        max={200}
        increment={5}
        delay
        masterBPM
        setValueFunc={(text) => setTempo((now) => bounded(toNumberOr(text, now), 20, 200))}
        adjustFunc={(step) => setTempo((now) => bounded(now + step, 20, 200))}
      />
      <ScalarInputWithTrimmers
        value={times}
        unit="time"
        min={1}
        max={99}
        setValueFunc={(text) => setTimes((now) => bounded(toNumberOr(text, now), 1, 99))}
        adjustFunc={(step) => setTimes((now) => bounded(now + step, 1, 99))}
      />
      <ScalarInputWithTrimmers value={4 / 3} unit="bar" setValueFunc={() => {}} adjustFunc={() => {}} />
      <ScalarInputWithTrimmers value={null} unit="BPM" setValueFunc={() => {}} adjustFunc={() => {}} />
      <ScalarInput
        value={times}
        unit="repetition"
        ariaLabel="Repetitions"
        setValueFunc={(text) => setTimes((now) => toNumberOr(text, now))}
      />
    </Sample>
  );
}

/**
 * Only the first row keeps state. The second is given "indeterminate" on every render and ignores
 * changes, so the value passed to it stays undecided.
 */
function Row(): ReactNode {
  const [on, setOn] = useState(true);
  return (
    <div className="w-full">
      <MenuToggleRow
        label="Play next song automatically"
        help="Goes on to the next song of the list."
        toggleOn={on}
        setValueFunc={setOn}
      >
        It starts as soon as it is loaded.
      </MenuToggleRow>
      <MenuToggleRow label="Differs between songs" toggleOn="indeterminate" setValueFunc={() => {}} />
    </div>
  );
}

/**
 * These fields are uncontrolled: defaultValue fills them once, and what is typed afterwards stays
 * in the DOM, without a render.
 */
function Fields(): ReactNode {
  // The returned ref ties the action to the textarea, and undefined stands for no options. The
  // text has two lines but the field only one row, so there is a reason to grow from the start.
  const growing = useAction(autosizingTextarea, undefined);
  return (
    <Sample name=".form-control, autosizingTextarea">
      <input className="form-control" aria-label="Name" placeholder="Name of the song" />
      <input className="form-control" aria-label="Refused" defaultValue="me@" aria-invalid />
      <select className="form-control" aria-label="Key">
        <option>G</option>
        <option>A</option>
      </select>
      <textarea
        className="form-control"
        aria-label="Notes"
        rows={1}
        ref={growing}
        defaultValue={"Second verse: softer.\nEnd on the tonic."}
      />
    </Sample>
  );
}
