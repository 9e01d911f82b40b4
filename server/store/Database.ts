import Sqlite from "better-sqlite3";
import type { Clock } from "../Clock";
import { updateSchema } from "./schema";

/** The records a transaction has touched: ids by kind. */
export type Touched = Map<string, Set<string>>;

type Parameters = (string | number | null | Buffer)[];

/** One SQLite file, changed in transactions that report which records they touched. */
export class Database {
  private readonly sqlite: Sqlite.Database;
  private readonly statements = new Map<string, Sqlite.Statement>();
  private touched: Touched | null = null;
  private readonly listeners: ((touched: Touched) => void)[] = [];

  constructor(
    readonly file: string,
    readonly clock: Clock,
  ) {
    this.sqlite = new Sqlite(file, { timeout: 5000 });
    this.sqlite.pragma("journal_mode = WAL");
    this.sqlite.pragma("synchronous = FULL");
    updateSchema(this.sqlite, file);
  }

  /**
   * Runs `fn` in one transaction; inside another change it becomes part of that one.
   * Nothing inside may wait: hashing, mail and fetching come before or after.
   */
  change<T>(fn: () => T): T {
    if (this.touched) return fn();
    const touched: Touched = new Map();
    this.touched = touched;
    let result: T;
    try {
      result = this.sqlite.transaction(fn).immediate();
    } finally {
      this.touched = null;
    }
    if (touched.size > 0) for (const listener of this.listeners) listener(touched);
    return result;
  }

  /** Notes that a record was written, so that the pages showing it are sent it. */
  touch(kind: string, id: string): void {
    const touched = this.touched!;
    let ids = touched.get(kind);
    if (!ids) touched.set(kind, (ids = new Set()));
    ids.add(id);
  }

  onChange(listener: (touched: Touched) => void): void {
    this.listeners.push(listener);
  }

  row<Row>(sql: string, ...parameters: Parameters): Row | undefined {
    return this.statement(sql).get(...parameters) as Row | undefined;
  }

  rows<Row>(sql: string, ...parameters: Parameters): Row[] {
    return this.statement(sql).all(...parameters) as Row[];
  }

  /** Writes, inside a change only. Gives the number of rows written. */
  run(sql: string, ...parameters: Parameters): number {
    if (!this.touched) throw new Error("Written outside a change");
    return this.statement(sql).run(...parameters).changes;
  }

  /** Differs from the last one when another process has written. */
  foreignVersion(): number {
    return this.sqlite.pragma("data_version", { simple: true }) as number;
  }

  async backupTo(file: string): Promise<void> {
    await this.sqlite.backup(file);
  }

  close(): void {
    this.sqlite.close();
  }

  private statement(sql: string): Sqlite.Statement {
    let statement = this.statements.get(sql);
    if (!statement) this.statements.set(sql, (statement = this.sqlite.prepare(sql)));
    return statement;
  }
}
