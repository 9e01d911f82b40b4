/** Something that was asked for and can't be had: told in a line, without a trace. */
export class InputError extends Error {}
