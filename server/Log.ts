type Fields = Record<string, string | number | boolean | null | undefined>;

/**
 * One JSON line each. Never codes, tokens, passwords, keys, page ids, arguments, mail bodies, e-mail addresses,
 * users' texts, or addresses of requests.
 */
export interface Log {
  info(event: string, fields?: Fields): void;
  error(event: string, error: unknown, fields?: Fields): void;
}

export const consoleLog: Log = {
  info: (event, fields) => console.log(line(event, fields)),
  error: (event, error, fields) =>
    console.error(line(event, { ...fields, stack: error instanceof Error ? error.stack : String(error) })),
};

function line(event: string, fields?: Fields): string {
  return JSON.stringify({ time: new Date().toISOString(), event, ...fields });
}
