/*
 * Draws progress as a bar, a text or both, from either a ready percentage or a pair of done and
 * total. Both ways clamp to 0 to 100 and round before drawing, so a bar can't grow past its track.
 */
import { clamp } from '../../../../bridge/clamp'
import { cx } from '../../../../renderer/shared/cx'

const NONE = '—'

export const PROGRESS_MODES = ['bar', 'percent', 'bar_percent', 'bar_count', 'bar_count_percent'] as const
export type ProgressMode = (typeof PROGRESS_MODES)[number]

type ProgressCellProps =
  | {
      readonly percent: number
      /** Stretches across the column, and the bar with it. */
      readonly fill?: boolean
    }
  | { readonly done: number; readonly total: number; readonly mode?: ProgressMode }

export function ProgressCell(props: ProgressCellProps) {
  // The presence of the key decides, not its value, so the counting form must leave `percent` out
  // altogether.
  if ('percent' in props) {
    const percent = Math.round(clamp(props.percent, 0, 100))
    return (
      <span className={cx('inline-flex items-center gap-2', props.fill && 'w-full')}>
        {barFill(percent, props.fill)}
        <span className="tabular-nums">{percent}%</span>
      </span>
    )
  }
  const { done, total, mode } = props
  // With a total of 0 the bar is drawn empty, and the text is a dash and not 0%.
  const text = progressText(done, total, mode)
  return (
    <span className="inline-flex items-center gap-2">
      {mode !== 'percent' && barFill(percentOf(done, total) ?? 0)}
      {text !== null && <span className="tabular-nums">{text}</span>}
    </span>
  )
}

/** Null when nothing can be done. */
const percentOf = (done: number, total: number) => (total > 0 ? Math.round(clamp(done / total, 0, 1) * 100) : null)

/** What stands beside the bar, or null. */
export function progressText(done: number, total: number, mode?: ProgressMode): string | null {
  // Returns before the empty total is looked at, so this mode shows no dash. For 3 of 8, the
  // percent modes give `38%`, `bar_count_percent` gives `3/8 38%`, and `bar_count` or no mode
  // gives `3/8`.
  if (mode === 'bar') return null
  const percent = percentOf(done, total)
  if (percent === null) return NONE
  const fraction = `${done}/${total}`
  if (mode === 'percent' || mode === 'bar_percent') return `${percent}%`
  return mode === 'bar_count_percent' ? `${fraction} ${percent}%` : fraction
}

/** The bar alone. */
function barFill(percent: number, fill = false) {
  return (
    <span
      aria-hidden
      className={cx('h-1.5 overflow-hidden rounded-full bg-border', fill ? 'w-full max-w-20' : 'w-20 shrink-0')}
    >
      <span className="block h-full rounded-full bg-accent" style={{ width: `${percent}%` }} />
    </span>
  )
}
