/*
 * Renders a heading, a text, one input and a button, and runs the caller's submit with the typed
 * value. The input is uncontrolled: its value is read from the DOM on submission. While submit is
 * pending, the input and button are disabled; a returned message goes to the ErrorBox and opens
 * the form again.
 */
import { useEffect, useRef, useState } from "react";
import type { FormEvent, InputHTMLAttributes, ReactNode } from "react";
import { DisableableButton } from "../../../imports/ui/DisableableButton";
import type { Message } from "../../../platform/dialogs";
import { ErrorBox } from "./ErrorBox";

interface OneFieldFormProps {
  heading: string;
  text: string;
  caption: string;
  /**
   * Spread after required and disabled on the input, so an attribute given here overrides those
   * two.
   */
  field: InputHTMLAttributes<HTMLInputElement>;
  /** Gives what to say when it failed; otherwise the visitor has gone on. */
  submit(value: string): Promise<Message | undefined>;
}

/** Asks for one thing. A failure leaves what was typed. */
export function OneFieldForm({ heading, text, caption, field, submit }: OneFieldFormProps): ReactNode {
  const [submitting, setSubmitting] = useState(false);
  const [errorMessage, setErrorMessage] = useState<Message>("");
  const input = useRef<HTMLInputElement>(null);
  useEffect(() => input.current?.focus(), []);

  const onSubmit = async (event: FormEvent) => {
    event.preventDefault();
    // preventDefault has to come before the first await, or the browser would already have sent
    // the form itself.
    setSubmitting(true);
    const failure = await submit(input.current!.value);
    // Success leaves the form disabled, since submit has moved the visitor on. Only undefined
    // counts as success; an empty message would still reopen the form.
    if (failure === undefined) return;
    setErrorMessage(failure);
    setSubmitting(false);
  };
  return (
    <form className="appEntryForm" onSubmit={(event) => void onSubmit(event)}>
      <h1>{heading}</h1>
      <p>{text}</p>
      <ErrorBox message={errorMessage} />
      <input ref={input} className="form-control" required disabled={submitting} {...field} />
      <DisableableButton
        type="submit"
        classes="btn btn-primary btn-block btn-lg"
        caption={caption}
        disabled={submitting}
      />
    </form>
  );
}
