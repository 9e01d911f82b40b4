/** Where every layer sends what it catches. Never throws. */
export const Reports = {
  exception(error: unknown, extra?: Record<string, unknown>): void {
    console.error(error, ...(extra ? [extra] : []));
  },
  message(text: string, options?: { level?: string; extra?: Record<string, unknown> }): void {
    console.warn(text, ...(options?.extra ? [options.extra] : []));
  },
  breadcrumb(_crumb: {
    category: string;
    level?: string;
    type?: string;
    message?: string;
    data?: Record<string, unknown>;
  }): void {},
};
