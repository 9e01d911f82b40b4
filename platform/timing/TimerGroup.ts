/** Timeouts that belong together and are cleared together. */
export class TimerGroup {
  private readonly pending = new Set<ReturnType<typeof setTimeout>>();

  schedule(callback: () => void, milliseconds: number): void {
    const timeout = setTimeout(() => {
      // Taken out before the callback runs, so the set holds only timeouts still to fire, even
      // when the callback throws or schedules again.
      this.pending.delete(timeout);
      callback();
    }, milliseconds);
    this.pending.add(timeout);
  }

  clear(): void {
    for (const timeout of this.pending) clearTimeout(timeout);
    this.pending.clear();
  }
}
