export { useAutorun } from "./useAutorun";
export { useLifetime } from "./useLifetime";
export { view } from "./view";
