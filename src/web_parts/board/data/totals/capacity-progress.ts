import { isOver } from '../../../kit/rounding'
import { isRecord } from '../../contract/bound-answer'
import { formatMetricValue } from '../../contract/figure-format'
import { numberOrNull } from '../../contract/payload-readers'

export const CAPACITY_PROGRESS_COPY = {
  notCapacity: 'This source returned no capacity data, so there is no target to measure against.',
  notPerPerson:
    'Capacity is tracked per person, so a project or client grouping has no target to measure against — bind this source with group_by "user".',
  /** Stands beside a person's name, so it ends without a full stop. */
  noCapacity: 'No weekly capacity set in Harvest',
  noRows: 'No time logged in this range.',
  /** Colour alone never says it. */
  overCapacity: 'over capacity',
} as const

export const CAPACITY_PROGRESS_MAX_ROWS = 10

/** `ratio` is the logged hours over the weekly capacity. */
export function isOverCapacity({ ratio }: { readonly ratio: number }): boolean {
  return isOver(ratio, 1)
}

/** A ratio as a percentage with at most two decimals. */
export function capacityPercent(ratio: number): number {
  return Math.round(ratio * 100 * 100) / 100
}

export function formatCapacityPercent(ratio: number): string {
  return formatMetricValue(capacityPercent(ratio), 'percent')
}

export type CapacityReading = {
  readonly label: string
  readonly loggedHours: number | null
  /** Of one week. */
  readonly capacityHours: number
  /** 1 is a full week. */
  readonly ratio: number
}
/** Somebody without a weekly capacity has a reason in place of a reading. */
export type CapacityRow = CapacityReading | { readonly label: string; readonly reason: string }

export type CapacityProgress =
  { readonly ok: true; readonly rows: readonly CapacityRow[] } | { readonly ok: false; readonly reason: string }

/** Reads "harvest.capacity" by person. Any other grouping has no target to measure against. */
export function readCapacityProgress(data: unknown): CapacityProgress {
  if (!isRecord(data) || !Array.isArray(data.rows)) return { ok: false, reason: CAPACITY_PROGRESS_COPY.notCapacity }
  if (data.groupBy === 'project' || data.groupBy === 'client') {
    return { ok: false, reason: CAPACITY_PROGRESS_COPY.notPerPerson }
  }
  const rows = data.rows.flatMap((row) => readRow(row) ?? [])
  return rows.length > 0 ? { ok: true, rows } : { ok: false, reason: CAPACITY_PROGRESS_COPY.noRows }
}

function readRow(raw: unknown): CapacityRow | null {
  if (!isRecord(raw) || typeof raw.group !== 'string') return null
  const label = raw.group
  const capacityHours = numberOrNull(raw.weeklyCapacity) ?? 0
  const ratio = numberOrNull(raw.utilization)
  if (capacityHours <= 0 || ratio === null) return { label, reason: CAPACITY_PROGRESS_COPY.noCapacity }
  return { label, loggedHours: numberOrNull(raw.hoursLogged), capacityHours, ratio }
}

/** "34 of 40 hours · 85%". The hours of four weeks aren't told against those of one: "136 hours · 85%". */
export function capacityProgressText(reading: CapacityReading): string {
  const { loggedHours, capacityHours, ratio } = reading
  const isOfOneWeek = loggedHours !== null && Math.abs(loggedHours / capacityHours - ratio) < 0.01
  const capacity = isOfOneWeek ? ` of ${formatMetricValue(capacityHours)}` : ''
  const hours = loggedHours === null ? '' : `${formatMetricValue(loggedHours)}${capacity} hours · `
  const over = isOverCapacity(reading) ? ` — ${CAPACITY_PROGRESS_COPY.overCapacity}` : ''
  return `${hours}${formatCapacityPercent(ratio)}${over}`
}
