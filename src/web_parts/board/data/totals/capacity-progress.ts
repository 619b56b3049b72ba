import { formatMetricValue } from '../../charts/figure-format'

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
  return ratio > 1
}

/** A ratio as a percentage with at most two decimals. */
export function capacityPercent(ratio: number): number {
  return Math.round(ratio * 100 * 100) / 100
}

export function formatCapacityPercent(ratio: number): string {
  return formatMetricValue(capacityPercent(ratio), 'percent')
}
