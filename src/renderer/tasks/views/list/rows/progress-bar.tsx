import { cx } from '../../../../shared/cx'

const NO_FIGURE = '–'

type ProgressBarProps = {
  /** Null when there is nothing to measure. */
  readonly percent: number | null
  /** In place of the percentage. */
  readonly text?: string
  /** The bar takes the free width of its cell. */
  readonly fill?: boolean
}

export function ProgressBar({ percent, text, fill = false }: ProgressBarProps) {
  return (
    <span className={cx('flex items-center gap-2', fill && 'min-w-0 grow')}>
      <span aria-hidden className={cx('h-1 overflow-hidden rounded-full bg-border', fill ? 'max-w-40 grow' : 'w-20')}>
        <span style={{ width: `${percent ?? 0}%` }} className="block h-full rounded-full bg-accent" />
      </span>
      <span className={cx('shrink-0 text-muted tabular-nums type-caption', fill && 'w-9 text-right')}>
        {percent === null ? NO_FIGURE : (text ?? `${percent}%`)}
      </span>
    </span>
  )
}
