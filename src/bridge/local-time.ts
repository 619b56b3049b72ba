/** The time of day of an ISO time on this computer's clock: "09:30". */
export function localTime(iso: string): string {
  return new Date(iso).toLocaleTimeString('en-US', { timeStyle: 'short', hourCycle: 'h23' })
}
