/*
 * Lays out figures as a description list, with as many columns in a wide window as there are
 * figures, up to six. More than six wrap, so 8 figures make rows of 6 and 2. The class names in
 * the table are written out whole because Tailwind doesn't find names that are put together at run
 * time.
 */
import { cx } from '../../../renderer/shared/cx'
import type { GlanceStat } from './overview-read'

/** How many columns so many figures take in a wide window. */
const WIDE_COLUMNS: Readonly<Partial<Record<number, string>>> = {
  1: 'lg:grid-cols-1',
  2: 'lg:grid-cols-2',
  3: 'lg:grid-cols-3',
  4: 'lg:grid-cols-4',
  5: 'lg:grid-cols-5',
}

type HealthStripProps = { readonly stats: readonly GlanceStat[]; readonly className?: string }

/** A row of figures, each under its name. */
export function HealthStrip({ stats, className }: HealthStripProps) {
  // Without this an empty `dl` would still take up the space that `className` gives it.
  if (stats.length === 0) return null
  return (
    <dl
      className={cx(
        'grid grid-cols-2 gap-x-4 gap-y-5 sm:grid-cols-3',
        WIDE_COLUMNS[stats.length] ?? 'lg:grid-cols-6',
        className,
      )}
    >
      {stats.map(({ key, label, value, tone }) => (
        <div key={key} className="min-w-0">
          <dt data-tip-cut className="truncate text-muted uppercase type-label">
            {label}
          </dt>
          <dd
            className={cx(
              'mt-1 text-2xl/8 font-medium tabular-nums',
              tone === 'critical' && value > 0 && 'text-destructive',
            )}
          >
            {value}
          </dd>
        </div>
      ))}
    </dl>
  )
}
