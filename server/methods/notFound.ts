/*
 * Builds the error for a missing record; callers must throw it.
 */
import { MethodError } from "../../types/MethodError";

export function notFound(kind: "song" | "medley" | "list"): MethodError {
  return new MethodError("document-not-found", `Sorry, that ${kind} couldn't be found.`);
}
