/*
 * Creates the one router instance that importers of this module share.
 */
import { Router } from "./Router";

export const router = new Router();

export type { ExitTrigger, GoOptions } from "./Router";
export type { EnterTrigger, Params, Route, RouteMatch } from "./routes";
