import { autorun, nonreactive, ReactiveValue } from "../../platform/reactive";
import { Crnt } from "./Crnt";

/** A pop-up over the chart that belongs to the focused cells. */
class Picker {
  private readonly open = new ReactiveValue(false);

  visible = (): boolean => this.open.get();
  show = (): void => this.open.set(true);
  hide = (): void => this.open.set(false);
  toggle = (): void => this.open.set(!nonreactive(this.visible));
}

export const lineLengthPicker = new Picker();
export const slashChordPicker = new Picker();

/** Another focus or another song closes both. */
export function closePickersWithFocus(): void {
  autorun(
    () => {
      Crnt.song()?.focus.depend();
      lineLengthPicker.hide();
      slashChordPicker.hide();
    },
    { detached: true },
  );
}
