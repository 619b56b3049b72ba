/** 4:05, or 1:02:09 from an hour on. */
export function formatClock(totalSeconds: number): string {
  // Rounding down comes before the split, so 59.9 shows 0:59 and never 0:60. A negative count
  // shows 0:00.
  const seconds = Math.max(0, Math.floor(totalSeconds))
  const hours = Math.floor(seconds / 3600)
  const minutes = Math.floor((seconds % 3600) / 60)
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  const clock = `${hours > 0 ? twoDigits(minutes) : minutes}:${twoDigits(seconds % 60)}`
  return hours > 0 ? `${hours}:${clock}` : clock
}
