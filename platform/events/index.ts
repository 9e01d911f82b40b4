export { EventEmitter } from "./EventEmitter";
