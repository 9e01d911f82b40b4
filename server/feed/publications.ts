import type { Publication } from "./Publication";

export const publications: Publication[] = [];
