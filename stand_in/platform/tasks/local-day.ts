/** The day so many days from `moment`, in this computer's time zone, which is also the app's. */
export function localDay(moment: number, daysLater = 0): string {
  const local = new Date(moment)
  return new Date(Date.UTC(local.getFullYear(), local.getMonth(), local.getDate() + daysLater))
    .toISOString()
    .slice(0, 10)
}
