export { Collection, merge } from "./Collection";
export type { Change, Cursor, Document, ReadableCollection } from "./Collection";
export { GroundedCollection } from "./GroundedCollection";
export type { FindOptions, Observer } from "./Query";
export { not } from "./selector";
export type { Selector } from "./selector";
