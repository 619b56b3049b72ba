import type { AriaRole } from 'react'
import { relativeInstantLabel } from '../../../renderer/shared/dates/relative-instant-label'
import { mediumUtcDay, shortUtcDay } from '../../../renderer/shared/dates/utc-day'

const DATE_RANGE_SEPARATOR = '→'
const EMPTY_DATE = '—'
const DAY_ALONE = /^\d{4}-\d\d-\d\d$/

type Iso = string | null | undefined
type LabelProps = { readonly emptyFallback?: string; readonly className?: string; readonly role?: AriaRole }

type DateLabelProps = LabelProps & {
  readonly iso: Iso
  /** "2025-03-05", "Mar 5", "Mar 5, 2025" or "2 hours ago". All but the last show the day as written, in any zone. */
  readonly format?: 'iso' | 'short' | 'medium' | 'relative'
  readonly now?: Date
}

export function DateLabel({ iso, format = 'iso', now, emptyFallback = EMPTY_DATE, ...span }: DateLabelProps) {
  if (!iso || Number.isNaN(Date.parse(iso))) return <span {...span}>{emptyFallback}</span>

  if (format === 'short' || format === 'medium') {
    return (
      <span {...span} data-tip={writtenDay(iso)}>
        {(format === 'short' ? shortUtcDay(iso) : mediumUtcDay(iso)) ?? writtenDay(iso)}
      </span>
    )
  }
  return (
    // A day without a time is no moment: west of Greenwich it would read as the day before.
    <span {...span} data-tip={DAY_ALONE.test(iso) ? iso : new Date(iso).toLocaleString()}>
      {(format === 'relative' && relativeInstantLabel(iso, now)) || writtenDay(iso)}
    </span>
  )
}

type DateRangeLabelProps = LabelProps & { readonly startIso: Iso; readonly endIso: Iso }

/** "Mar 3 → Mar 9", or the one end that there is. */
export function DateRangeLabel({ startIso, endIso, emptyFallback = EMPTY_DATE, ...span }: DateRangeLabelProps) {
  const joined = (labelOf: (iso: string) => string | null) =>
    [startIso, endIso].flatMap((iso) => (iso && labelOf(iso)) || []).join(` ${DATE_RANGE_SEPARATOR} `)
  return (
    <span {...span} data-tip={joined(writtenDay) || undefined}>
      {joined(shortUtcDay) || emptyFallback}
    </span>
  )
}

function writtenDay(iso: string): string {
  return iso.slice(0, 10)
}
