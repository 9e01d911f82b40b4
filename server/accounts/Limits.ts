import { MethodError } from "../../types/MethodError";
import type { Clock } from "../Clock";

const minute = 60_000;

/** How often a thing may be done in a span of time, per source, address or user. */
const limits = {
  wrongSecret: { most: 20, ms: 60 * minute },
  wrongPassword: { most: 10, ms: 60 * minute },
  mail: { most: 5, ms: 60 * minute },
  signedOutAccounts: { most: 60, ms: 10 * minute },
  signedOutReading: { most: 300, ms: minute },
  fetching: { most: 30, ms: minute },
};

export type LimitName = keyof typeof limits;

export class Limits {
  private readonly uses = new Map<string, number[]>();
  private swept = 0;

  constructor(
    private readonly clock: Clock,
    private readonly report: (limit: string) => void,
    readonly off = false,
  ) {}

  /** Counts one use, or refuses it. */
  use(limit: LimitName, by: string): void {
    this.check(limit, by);
    this.count(limit, by);
  }

  /** Refuses when the uses counted so far are too many. */
  check(limit: LimitName, by: string): void {
    if (!this.off && this.recent(limit, by).length >= limits[limit].most) throw this.refusal(limit);
  }

  /** Notes that a limit has refused somebody. */
  refusal(limit: string): MethodError {
    this.report(limit);
    return new MethodError("too-many-requests", "Too many tries. Please wait a few minutes and try again.");
  }

  count(limit: LimitName, by: string): void {
    this.sweep();
    this.uses.set(`${limit} ${by}`, [...this.recent(limit, by), this.clock.now()]);
  }

  /** Takes back a use that turned out not to count. */
  giveBack(limit: LimitName, by: string): void {
    this.uses.get(`${limit} ${by}`)?.pop();
  }

  private recent(limit: LimitName, by: string): number[] {
    const since = this.clock.now() - limits[limit].ms;
    return (this.uses.get(`${limit} ${by}`) ?? []).filter((time) => time > since);
  }

  private sweep(): void {
    const now = this.clock.now();
    if (now - this.swept < 10 * minute) return;
    this.swept = now;
    for (const [key, times] of this.uses) if (times.at(-1)! < now - 60 * minute) this.uses.delete(key);
  }
}
