/** The text under the key; absent too when there is no store or it is forbidden. */
export function getLocalStorageSafe(key: string): string | undefined {
  try {
    return globalThis.localStorage?.getItem(key) ?? undefined;
  } catch (error) {
    console.error(error);
    return undefined;
  }
}

export function setLocalStorageSafe(key: string, text: string): void {
  try {
    globalThis.localStorage?.setItem(key, text);
  } catch (error) {
    console.error(error);
  }
}

export function setCookie(name: string, value: string, days: number): void {
  if (typeof document === "undefined") return;
  const seconds = days * 24 * 60 * 60;
  document.cookie = `${name}=${encodeURIComponent(value)}; max-age=${seconds}; path=/; samesite=lax`;
}
