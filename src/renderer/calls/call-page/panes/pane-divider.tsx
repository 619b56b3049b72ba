/*
 * Draws the vertical handle between two panes as a focusable separator. It keeps no state: the
 * value, the label and the handlers arrive in separatorProps, and the dragging flag only drives
 * the highlight. The line and the three dots share their colours, so they light up together on
 * hover, keyboard focus or drag.
 */
import type { ComponentProps } from 'react'
import { cx } from '../../../shared/cx'

/** Must match the divider's rendered width below. */
export const PANE_DIVIDER_WIDTH_PX = 24

type PaneDividerProps = {
  readonly separatorProps: ComponentProps<'div'>
  readonly dragging: boolean
  /** For layout only. */
  readonly className?: string
}

/** The draggable divider between two panes. */
export function PaneDivider({ separatorProps, dragging, className }: PaneDividerProps) {
  // The rest is spread after the fixed attributes and can replace them. The dragging mark and the
  // class come after the spread, so separatorProps can't change those.
  const { 'aria-valuenow': valueNow, ...rest } = separatorProps
  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule can't be moved, this can.
    <div
      role="separator"
      tabIndex={0}
      aria-orientation="vertical"
      aria-valuenow={valueNow}
      {...rest}
      data-dragging={dragging ? '' : undefined}
      className={cx(
        'group relative z-10 w-6 shrink-0 cursor-col-resize touch-none select-none outline-hidden',
        className,
      )}
    >
      <span aria-hidden className="absolute inset-y-0 left-0 w-6 any-pointer-coarse:w-11" />
      <span aria-hidden className={cx(LINE, 'absolute inset-y-0 left-1/2 w-px')} />
      <span
        aria-hidden
        className={cx(
          'absolute top-1/2 left-1/2 grid -translate-1/2 gap-0.5 rounded-full bg-page px-0.75 py-1.5',
          'outline-accent outline-offset-2 group-focus-visible:outline-2',
        )}
      >
        <span className={DOT} />
        <span className={DOT} />
        <span className={DOT} />
      </span>
    </div>
  )
}

const LINE =
  'bg-border transition-colors duration-80 group-hover:bg-primary group-focus-visible:bg-primary group-data-dragging:bg-primary'
/**
 * Built from LINE when the module loads, so it has to stand below it.
 */
const DOT = cx(LINE, 'size-0.75 rounded-full')
