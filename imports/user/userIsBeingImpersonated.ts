import { ReactiveValue } from "../../platform/reactive";

/** An administrator acts as somebody else: nothing that is done now says anything about that user. */
export const userIsBeingImpersonated = new ReactiveValue(false);
