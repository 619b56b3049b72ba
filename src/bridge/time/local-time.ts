/** The time of day of an ISO time on this computer's clock: "09:30". */
export function localTime(iso: string, locale = 'en-US'): string {
  return new Date(iso).toLocaleTimeString(locale, { timeStyle: 'short', hourCycle: 'h23' })
}

/** The name of this computer's time zone, such as "Europe/Oslo". */
export const localTimeZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone
