/*
 * Lays out the visual building blocks for comparison: check marks, radio marks, volume icons, time
 * signatures, fonts, color palettes and icons. It is static markup over a few lists and keeps no
 * state. The symbols are read from the sprite file itself, so one that is added there shows up
 * without a change here.
 */
import type { ReactNode } from "react";
import { htmlTimeSig } from "../../imports/ui/htmlTimeSig";
import { ChecklistCheck } from "../../imports/ui/icons/ChecklistCheck";
import { Icon } from "../../imports/ui/icons/Icon";
import { RadiolistRadio } from "../../imports/ui/icons/RadiolistRadio";
import { VolumeIcon } from "../../imports/ui/icons/VolumeIcon";
import { Markup } from "../../platform/views";
import symbols from "../sprites/svg-symbols.svg?raw";
import { Sample } from "./Sample";

/**
 * The sprite is imported as text and searched by pattern, which finds a symbol only if id is its
 * first attribute, in double quotes. The second entry of each match is the captured id.
 */
const symbolIds = [...symbols.matchAll(/<symbol id="([^"]+)"/g)].map(([, id]) => id!);
/**
 * Kept by hand and split at single spaces, so a double space would make an empty name. Each name
 * becomes a class: check gives qmi-check.
 */
const textIcons =
  "chevron-right chevron-left arrow-left check plus minus close menu search external-link help-circle alert-circle";
/**
 * Palette and step together name a CSS variable, so "red" and 300 give --red-300, with 66 swatches
 * in all. A variable that isn't defined leaves its swatch without a background.
 */
const palettes = ["primary", "muted", "gray", "red", "yellow", "green"];
const steps = [50, 100, 150, 200, 300, 400, 500, 600, 700, 800, 900];

export function LookSamples(): ReactNode {
  return (
    <>
      <Sample name="ChecklistCheck, RadiolistRadio, VolumeIcon">
        <div className="widgetsPage-row">
          <ChecklistCheck checked />
          <ChecklistCheck />
          <ChecklistCheck checked rounding={0.25} />
          <RadiolistRadio checked />
          <RadiolistRadio />
        </div>
        <div className="widgetsPage-row">
          {[0, 0.2, 0.5, 0.8, 1].map((volume) => (
            <VolumeIcon key={volume} volume={volume} size="2rem" />
          ))}
        </div>
      </Sample>
      <Sample name="htmlTimeSig, fonts">
        <div className="widgetsPage-row text-2xl">
          {["4/4", "3/4", "6/8", "9/8"].map((signature) => (
            <Markup key={signature} tag="span" html={htmlTimeSig(signature)!} />
          ))}
        </div>
        <p className="font-hints text-hintColor text-xl">Tap a chord to start there</p>
        <p style={{ fontFamily: "var(--font-chords)", fontSize: "1.5rem", fontWeight: 600 }}>
          G C♯m7 <span style={{ fontStretch: "75%" }}>B♭maj7/D</span>
        </p>
      </Sample>
      <Sample name="Palettes">
        {palettes.map((palette) => (
          <div key={palette} className="widgetsPage-swatches" title={palette}>
            {steps.map((step) => (
              <i key={step} style={{ background: `var(--${palette}-${step})` }} />
            ))}
          </div>
        ))}
      </Sample>
      <Sample name="Icon, .qmi">
        <div className="widgetsPage-symbols">
          {symbolIds.map((id) => (
            <figure key={id}>
              <Icon id={id} size={28} />
              {id}
            </figure>
          ))}
          {textIcons.split(" ").map((name) => (
            <figure key={name}>
              <i className={`qmi qmi-${name}`} style={{ fontSize: 24 }} />
              qmi-{name}
            </figure>
          ))}
        </div>
      </Sample>
    </>
  );
}
