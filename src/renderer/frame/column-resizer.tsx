import type { ComponentProps } from 'react'
import { cx } from '../shared/cx'

const RESIZER_COPY = { label: 'Resize sidebar' }

type ColumnResizerProps = { dragging: boolean; separatorProps: ComponentProps<'div'> }

/** The seam between the column and the page, at the page's left edge. */
export function ColumnResizer({ dragging, separatorProps }: ColumnResizerProps) {
  const { 'aria-valuenow': valueNow, ...rest } = separatorProps
  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule can't be moved, this can.
    <div
      role="separator"
      tabIndex={0}
      aria-orientation="vertical"
      aria-label={RESIZER_COPY.label}
      aria-valuenow={valueNow}
      {...rest}
      className={cx(
        'group absolute inset-y-0 -left-1.5 z-10 w-3 cursor-col-resize touch-none select-none outline-hidden',
        'any-pointer-coarse:-left-3 any-pointer-coarse:w-6',
      )}
    >
      <div
        className={cx(
          'mx-auto h-full w-0.5 bg-accent transition-opacity duration-80 group-hover:opacity-100 group-focus-visible:opacity-100',
          !dragging && 'opacity-0',
        )}
      />
    </div>
  )
}
