import { ownRecord } from "./ownRecord";
import type { Publication } from "./Publication";

export const publications: Publication[] = [ownRecord];
