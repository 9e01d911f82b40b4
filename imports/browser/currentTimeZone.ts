/** The device's time zone; the offset from UTC is in minutes, east positive. */
export const currentTimeZone = {
  name: Intl.DateTimeFormat().resolvedOptions().timeZone || "Unknown",
  utcOffset: -new Date().getTimezoneOffset(),
};
