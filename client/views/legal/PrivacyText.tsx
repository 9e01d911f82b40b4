/*
 * Shows the summary and swaps it for the complete policy when a link inside it is clicked. The
 * links belong to the summary template, so one click handler on the wrapper catches them as the
 * event bubbles up. A failed fetch returns to the summary with the reason above it.
 */
import { useState } from "react";
import type { ReactNode } from "react";
import { errorText } from "../../../imports/lib/errorText";
import { device } from "../../../platform/device";
import { settings } from "../../../platform/settings";
import { Markup, Template } from "../../../platform/views";

async function fetchPolicy(): Promise<string> {
  const response = await fetch(settings.fullPrivacyPolicyUrl);
  // fetch rejects on network failures but not on statuses such as 404, which therefore have to be
  // thrown here.
  if (!response.ok) throw new Error(`The policy can't be read: ${response.status}`);
  const { content } = (await response.json()) as { content: string };
  // In the phone app, each "_blank" in the text becomes "_system".
  return device().isPhoneApp ? content.replaceAll("_blank", "_system") : content;
}

/** The summary, until somebody wants to read it all. */
export function PrivacyText({ heading }: { heading?: string }): ReactNode {
  // Undefined means the summary, "loading" the wait, and other text is the policy's HTML.
  const [complete, setComplete] = useState<string | "loading" | undefined>(undefined);
  const [failure, setFailure] = useState("");
  const showAll = () => {
    setComplete("loading");
    fetchPolicy().then(setComplete, (error: unknown) => {
      setComplete(undefined);
      setFailure(errorText(error));
    });
  };
  if (complete === "loading") return <p className="legalText-loading">Loading...</p>;
  if (complete) return <Markup html={complete} className="legalText" />;
  return (
    <div
      onClick={(event) => {
        // closest() also finds the link when the click lands on an element inside it; other clicks
        // pass untouched.
        if (!(event.target as Element).closest(".js-showCompletePolicy")) return;
        event.preventDefault();
        showAll();
      }}
    >
      {heading && <h1>{heading}</h1>}
      {failure && (
        <p className="alert alert-danger" role="alert">
          {failure}
        </p>
      )}
      <Template name="privacyPolicy" />
    </div>
  );
}
