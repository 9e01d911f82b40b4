type Listener = (argument: any) => void;

/** Synchronous events. Listeners run in the order of adding, which carries meaning. */
export class EventEmitter<Events extends { [Name in keyof Events]: unknown }> {
  private readonly listeners = new Map<keyof Events, Listener[]>();

  on<Name extends keyof Events>(name: Name, listener: (argument: Events[Name]) => void): this {
    const present = this.listeners.get(name);
    if (present) present.push(listener);
    else this.listeners.set(name, [listener]);
    return this;
  }

  once<Name extends keyof Events>(name: Name, listener: (argument: Events[Name]) => void): this {
    const first = (argument: Events[Name]) => {
      this.off(name, first);
      listener(argument);
    };
    originals.set(first, listener);
    return this.on(name, first);
  }

  off<Name extends keyof Events>(name: Name, listener: (argument: Events[Name]) => void): this {
    const present = this.listeners.get(name);
    const index = present?.findIndex((one) => one === listener || originals.get(one) === listener) ?? -1;
    if (index >= 0) present!.splice(index, 1);
    return this;
  }

  /** Over a copy, because listeners leave while it runs. An exception reaches the caller. */
  emit<Name extends keyof Events>(
    name: Name,
    ...[argument]: undefined extends Events[Name] ? [Events[Name]?] : [Events[Name]]
  ): void {
    for (const listener of [...(this.listeners.get(name) ?? [])]) listener(argument);
  }

  removeAll(name?: keyof Events): void {
    if (name === undefined) this.listeners.clear();
    else this.listeners.delete(name);
  }
}

/** What a `once` listener was added as, so that `off` finds it. */
const originals = new WeakMap<Listener, Listener>();
