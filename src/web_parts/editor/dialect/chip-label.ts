import type { ChipReading } from '../../../bridge/markdown/chip-links'
import { mediumUtcDay } from '../../../renderer/shared/dates/utc-day'

/** What a date or reminder chip shows: the text it was written with, or else its value. */
export function chipLabel(reading: ChipReading, linkText: string): string {
  const written = linkText.replace(/^@/, '').replace(/\s+/g, ' ').trim()
  if (written || reading.kind === 'unparsed') return written
  if (reading.kind === 'day') return mediumUtcDay(reading.day) ?? reading.day
  return `${reading.at.slice(0, 10)} ${reading.at.slice(11, 16)} UTC`
}
