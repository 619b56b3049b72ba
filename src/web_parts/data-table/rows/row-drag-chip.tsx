import { Ban, GripVertical } from 'lucide-react'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { ROW_DND_COPY } from './row-dnd-copy'

type RowDragChipProps = {
  readonly title: string
  readonly blocked: boolean
  /** Why it can't be dropped where it is. */
  readonly blockedText?: string
  /** To the right, in pixels. */
  readonly offset?: number
  /** The dragged row and those that travel with it. */
  readonly count?: number
  readonly tip?: string
}

/** It fills the box of the lifted row, from whose centre a drag by keyboard looks for its place. */
export function RowDragChip({ title, blocked, blockedText, offset = 0, count = 1, tip }: RowDragChipProps) {
  const style = { marginLeft: Math.max(offset, 0) }
  return (
    <div className="pointer-events-none h-full pt-2">
      <div
        data-testid="row-drag-overlay"
        data-blocked={blocked || undefined}
        style={style}
        className={cx(
          'relative flex w-max items-center gap-1.5 rounded-card border border-border bg-elevated px-2 py-1 shadow-float',
          blocked && blockedText ? 'max-w-112' : 'max-w-80',
          blocked && 'text-muted',
        )}
      >
        <StripIcon icon={GripVertical} size={14} className="shrink-0" />
        <span dir="auto" className="min-w-16 truncate">
          {title}
        </span>
        {blocked && (
          <span className="flex items-center gap-1.5 border-border border-l pl-2">
            <StripIcon icon={Ban} size={14} className="shrink-0" />
            {blockedText ?? ROW_DND_COPY.cannotDrop}
          </span>
        )}
        {count > 1 && (
          <span
            data-testid="row-drag-overlay-count"
            className="absolute -top-2 -right-2 rounded-full bg-dark px-2 py-0.5 text-on-dark tabular-nums type-caption"
          >
            {ROW_DND_COPY.others(count - 1)}
          </span>
        )}
      </div>
      {tip && (
        <p
          data-testid="row-drag-list-tip"
          style={style}
          className="mt-1 w-max max-w-80 rounded-control bg-slab px-2 py-1 text-on-slab type-caption"
        >
          {tip}
        </p>
      )}
    </div>
  )
}
