import type { MouseEventHandler, ReactNode } from "react";
import { MarkupText } from "../../platform/dialogs";
import type { Message } from "../../platform/dialogs";
import { tooltip } from "../../platform/popups";
import type { Placement } from "../../platform/popups";
import { useAction } from "../../platform/views";

interface HelpCircleTooltipProps {
  text?: string;
  /** Markup of our own, in place of the text. */
  html?: string;
  placement?: Placement;
  /** Milliseconds of hovering before it shows. */
  delay?: number;
  onClick?: MouseEventHandler;
  onDoubleClick?: MouseEventHandler;
}

/** A small help mark that explains a setting. */
export function HelpCircleTooltip({ text = "", html = "", ...props }: HelpCircleTooltipProps): ReactNode {
  const content = html ? new MarkupText(html) : text;
  return content && <HelpCircle content={content} {...props} />;
}

interface HelpCircleProps extends Omit<HelpCircleTooltipProps, "text" | "html"> {
  content: Message;
}

function HelpCircle({ content, placement = "top", delay = 150, ...handlers }: HelpCircleProps): ReactNode {
  const ref = useAction(explain, { content, placement, delay });
  return (
    <button type="button" className="helpCircle" aria-label="Help" ref={ref} {...handlers}>
      <i className="qmi qmi-help-circle-outline" aria-hidden />
    </button>
  );
}

type Explanation = Required<Pick<HelpCircleProps, "content" | "placement" | "delay">>;

function explain(element: HTMLElement, { content, placement, delay }: Explanation) {
  const tip = tooltip(element, { content, placement, delay: [delay, 50] });
  const ending = new AbortController();
  const { signal } = ending;
  // Fingers don't hover: there a tap shows it, and the next one elsewhere takes it away.
  element.addEventListener("click", () => tip.show(), { signal });
  const hideFromElsewhere = ({ target }: Event) => {
    if (!(target instanceof Node && element.contains(target))) tip.hide();
  };
  document.addEventListener("pointerdown", hideFromElsewhere, { signal });
  return {
    destroy() {
      ending.abort();
      tip.destroy();
    },
  };
}
