/** The time of day of an ISO time on this computer's clock: "09:30". */
export function localTime(iso: string, locale = 'en-US'): string {
  return new Date(iso).toLocaleTimeString(locale, { timeStyle: 'short', hourCycle: 'h23' })
}
