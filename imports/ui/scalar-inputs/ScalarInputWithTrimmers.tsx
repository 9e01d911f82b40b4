/*
 * Shows a number that can be typed over, stepped by arrow keys or by the buttons beside it, and
 * for the song's tempo tapped. The owner keeps the value: text goes out through `pass`, signed
 * steps through `adjustFunc`, and the new value returns as a prop. During an entry a draft covers
 * the value; Enter, Escape, the OK button and lost focus all end in `onBlur`, which commits or
 * drops it. Arrow keys and held buttons share the page's one step repeat, so a new start ends the
 * running one.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import type { KeyboardEvent, ReactNode } from "react";
import { device } from "../../../platform/device";
import { flash } from "../../../platform/motion";
import type { Animating } from "../../../platform/motion";
import { Popup } from "../../../platform/popups";
import { flush } from "../../../platform/reactive";
import { AudioManager } from "../../audio/engine/AudioManager";
import { convertNumberToFractionString } from "../../lib/numbers";
import { cleanedNumberText, editableNumberText, withoutLetters } from "./numberText";
import { startStepRepeat, stopStepRepeat, stopStepRepeatOnRelease } from "./stepRepeat";
import { TapTempo } from "./TapTempo";
import { inflectedUnit, pluralUnit } from "./unitWords";
import { useTapTempo } from "./useTapTempo";

export interface ScalarInputProps {
  /** Without one the control is off, unless `allowEditNull`. */
  value: number | null | undefined;
  unit: string;
  /** Zero is no bound. The owner clamps; the bounds only turn the trimmers off. */
  min?: number;
  max?: number;
  /** Gets the typed text, cleaned; reading and checking it is the owner's task. */
  setValueFunc(text: string): void;
  /** Gets a signed step. */
  adjustFunc(step: number): void;
  /**
   * What a button adds or takes; the arrow keys go by 1 or 5 whatever this is.
   */
  increment?: number;
  /** Typed text counts when the entry ends, not at every key. */
  delay?: boolean;
  /** This is the tempo of the song: it can be tapped. */
  masterBPM?: boolean;
  prefix?: string;
  /**
   * Without a value the field shows "set" and can be entered, and empty text reaches the owner.
   */
  allowEditNull?: boolean;
  disabled?: boolean;
  hideIncreaseButton?: boolean;
  hideDecreaseButton?: boolean;
}

/** A number with its unit between a minus and a plus, which repeat while they are held. */
export function ScalarInputWithTrimmers({
  value,
  unit,
  min = 0,
  max = 0,
  setValueFunc,
  adjustFunc,
  increment = 1,
  delay = false,
  masterBPM = false,
  prefix = "",
  allowEditNull = false,
  disabled = false,
  hideIncreaseButton = false,
  hideDecreaseButton = false,
}: ScalarInputProps): ReactNode {
  const [isEditing, setEditing] = useState(false);
  /** What has been typed; without it the field shows the value. */
  const [draft, setDraft] = useState<string | null>(null);
  // Keeps the live region silent until the user has done something.
  const [announces, setAnnounces] = useState(false);
  // State and not a ref, so that the pop-up is drawn again with its anchor once the input exists.
  const [field, setField] = useState<HTMLInputElement | null>(null);
  // A ref, as Escape clears it and the blur that follows in the same event must see that.
  const isChanged = useRef(false);
  const wasJustFocused = useRef(false);
  // A repeat outlives the render that started it. With that render's function an owner adding to
  // its value of 100 would get 101 at each step.
  const latestAdjust = useRef(adjustFunc);
  useLayoutEffect(() => {
    latestAdjust.current = adjustFunc;
  });
  useEffect(() => stopStepRepeat, []);
  // After drawing, when the field holds the editable text instead of the shown one.
  useEffect(() => {
    if (isEditing) field?.select();
  }, [isEditing, field]);
  // A component that goes from under the pointer gets no leave event to turn this off.
  useEffect(() => {
    if (masterBPM) return () => AudioManager.setHighlyResponsive(false);
  }, [masterBPM]);

  const isNone = value === null || value === undefined;
  const isOff = disabled || (isNone && !allowEditNull);
  const noneText = allowEditNull ? "set" : "· · ·";
  const shown = isNone ? noneText : prefix + convertNumberToFractionString(value);
  // An emptied draft stays empty; only null falls back to the value.
  const text = isEditing ? (draft ?? editableNumberText(value ?? "")) : shown;

  const pass = (typed: string) => {
    const cleaned = cleanedNumberText(typed);
    if (cleaned || allowEditNull) setValueFunc(cleaned);
  };
  const change = (typed: string) => {
    isChanged.current = true;
    setDraft(typed);
    if (!delay) pass(typed);
  };
  // A tapped tempo counts as typed text, rounded down: 127.8 becomes "127".
  const tapping = useTapTempo((bpm) => change(String(Math.floor(bpm))));
  /** Only what was typed since counts: the field may show less of the value than there is. */
  const commit = () => {
    if (draft !== null && isChanged.current) pass(draft);
    isChanged.current = false;
  };

  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    // Here the modifier keys enlarge the step; on the buttons they set it to 1.
    const size = event.ctrlKey || event.shiftKey ? 5 : 1;
    if (event.key === "ArrowUp" || event.key === "ArrowDown") {
      // With 130 typed, ArrowUp passes "130" first and then steps by 1. Dropping the draft lets
      // the field follow the value.
      commit();
      setDraft(null);
      setAnnounces(true);
      startStepRepeat(() => latestAdjust.current(event.key === "ArrowUp" ? size : -size));
    } else if (event.key === " ") {
      if (masterBPM) tapping.tap();
    } else if (event.key === "Enter") event.currentTarget.blur();
    else return;
    // Keeps the arrows from moving the caret and a space from being typed, also where there is no
    // tempo to tap.
    event.preventDefault();
  };
  const onKeyUp = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === "ArrowUp" || event.key === "ArrowDown") stopStepRepeat();
    if (event.key !== "Escape") return;
    // Before the blur, whose commit would otherwise pass the draft. What was passed key by key
    // without `delay` is not taken back.
    isChanged.current = false;
    event.currentTarget.blur();
  };
  const onBlur = () => {
    // The key may be let go elsewhere.
    stopStepRepeat();
    tapping.end();
    commit();
    setDraft(null);
    setEditing(false);
    setAnnounces(true);
    // The new value is drawn together with the end of the entry.
    flush();
  };

  const units = pluralUnit(unit);
  const press = (step: number) => {
    field?.blur();
    setAnnounces(true);
    adjustFunc(step);
  };
  const trimmer = { isOff, isEditing, increment, press, finish: () => field?.blur() };
  return (
    <div
      className={`scalarInputWithTrimmers fs-ignore-rage-clicks${masterBPM ? " master-bpm" : ""}`}
      onPointerEnter={() => masterBPM && AudioManager.setHighlyResponsive(true)}
      onPointerLeave={() => masterBPM && AudioManager.setHighlyResponsive(false)}
    >
      <Trimmer
        {...trimmer}
        direction="decrease"
        label={`Decrease ${units}`}
        isAtBound={hideDecreaseButton || (min !== 0 && !isNone && value <= min)}
      />
      <div
        className={`scalarInputWithTrimmers-center${isEditing ? "" : " not-editing"}${masterBPM ? " js-global-bpmDisplay" : ""}`}
        data-dropdown-id="tap-tempo"
      >
        <input
          ref={setField}
          className="notranslate"
          data-srec-nomask=""
          type="text"
          inputMode="decimal"
          enterKeyHint="done"
          autoComplete="off"
          aria-label={isEditing ? units : inflectedUnit(unit, value)}
          aria-haspopup={masterBPM || undefined}
          disabled={isOff}
          value={text}
          style={{ width: `${widthOf(text)}ch` }}
          onFocus={() => {
            wasJustFocused.current = true;
            // On an iPhone the entry starts empty; `isChanged` keeps that from being passed if
            // nothing is typed.
            setDraft(device().isIPhone ? "" : null);
            setEditing(true);
          }}
          onClick={({ currentTarget }) => {
            // The click that brought the focus has put the caret into the text.
            if (wasJustFocused.current) currentTarget.select();
            wasJustFocused.current = false;
          }}
          onChange={({ currentTarget }) => change(withoutLetters(currentTarget.value))}
          onKeyDown={onKeyDown}
          onKeyUp={onKeyUp}
          onBlur={onBlur}
        />
        {!isNone && (
          <span
            className="scalarInputWithTrimmers-unit notranslate"
            aria-hidden
            onClick={() => field?.focus()}
          >
            {isEditing ? units : inflectedUnit(unit, value)}
          </span>
        )}
        <span className="sr-only" aria-live="polite">
          {announces && !isEditing && !isNone ? `${shown} ${inflectedUnit(unit, value)}` : ""}
        </span>
        {masterBPM && (
          <Popup anchor={field} shown={isEditing} distance={5}>
            <TapTempo taps={tapping.taps} onTap={tapping.tap} />
          </Popup>
        )}
      </div>
      <Trimmer
        {...trimmer}
        direction="increase"
        label={`Increase ${units}`}
        isAtBound={hideIncreaseButton || (max !== 0 && !isNone && value >= max)}
      />
    </div>
  );
}

/** In digits; fractions are wider. */
function widthOf(text: string): number {
  // Two digits at least: "5" gives 2.5, "120" gives 3.5, and "1½" counts as three.
  return Math.max(2, text.replace(/[¼⅓½⅔¾]/g, "00").length) + 0.5;
}

interface TrimmerProps {
  direction: "increase" | "decrease";
  label: string;
  /** There is nothing to change. */
  isOff: boolean;
  isAtBound: boolean;
  isEditing: boolean;
  increment: number;
  press(step: number): void;
  finish(): void;
}

const flashColors = ["#c4e5ff", "#e2eff9"] as const;

/** While a number is typed, the right one ends the entry. */
function Trimmer({
  direction,
  label,
  isOff,
  isAtBound,
  isEditing,
  increment,
  press,
  finish,
}: TrimmerProps): ReactNode {
  // `press` changes with each render, and a held button must call the newest.
  const latest = useRef(press);
  useLayoutEffect(() => {
    latest.current = press;
  });
  const flashing = useRef<Animating>(undefined);
  const sign = direction === "increase" ? 1 : -1;
  // Takes the place of the plus during an entry, and then no bound turns it off.
  const isOk = isEditing && direction === "increase";
  const isHidden = (isOff || isEditing) && !isOk;
  const state = isHidden ? " disabled-hidden" : isAtBound && !isOk ? " disabled" : "";
  // With an increment of 5 the minus gives -5, or -1 with Ctrl or Shift.
  const step = (event: { ctrlKey: boolean; shiftKey: boolean }) =>
    sign * (event.ctrlKey || event.shiftKey ? 1 : increment);
  return (
    <button
      type="button"
      className={`scalarInputWithTrimmers-trimmer${state} ${isOk ? "btn-success scalarInputWithTrimmers-okButton js-ok" : "js-" + direction}`}
      aria-label={isOk ? "OK" : label}
      aria-disabled={isAtBound && !isOk}
      disabled={isOff}
      onPointerDown={(event) => {
        if (event.button !== 0 || isEditing || isAtBound) return;
        event.preventDefault();
        // Read now: the later steps run when the event is over and its `currentTarget` is gone.
        const { currentTarget: button } = event;
        const by = step(event);
        startStepRepeat((untilNext) => {
          // Steps come ever closer, so the flash before must make room.
          flashing.current?.stop();
          flashing.current = flash(button, ...flashColors, untilNext);
          latest.current(by);
        });
        // Only after the start, which first stops the old repeat and would remove these listeners
        // too.
        stopStepRepeatOnRelease();
      }}
      onClick={(event) => {
        if (isOk) finish();
        // A press has stepped already; this one came from the keyboard.
        else if (event.detail === 0 && !isEditing && !isAtBound) press(step(event));
      }}
    >
      <i className={`qmi qmi-${isOk ? "check" : direction === "increase" ? "plus" : "minus"}`} aria-hidden />
    </button>
  );
}
