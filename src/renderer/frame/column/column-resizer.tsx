import { type ComponentProps, useRef } from 'react'
import { cx } from '../../shared/cx'

const RESIZER_COPY = {
  label: 'Resize sidebar',
  resize: 'Drag to resize. Double-click to reset.',
  open: 'Drag right to open the sidebar.',
}
const TIP_HEIGHT_PX = 32

type ColumnResizerProps = { dragging: boolean; collapsed: boolean; separatorProps: ComponentProps<'div'> }

/** The drag handle between the column and the page. */
export function ColumnResizer({ dragging, collapsed, separatorProps }: ColumnResizerProps) {
  const tipRef = useRef<HTMLSpanElement>(null)
  const { 'aria-valuenow': valueNow, ...rest } = separatorProps
  return (
    // biome-ignore lint/a11y/useSemanticElements: an hr can't be focused or dragged.
    <div
      role="separator"
      tabIndex={0}
      aria-orientation="vertical"
      aria-label={RESIZER_COPY.label}
      aria-valuenow={valueNow}
      {...rest}
      onPointerMove={({ clientY }) => {
        if (tipRef.current) tipRef.current.style.top = `${clientY - TIP_HEIGHT_PX / 2}px`
      }}
      className={cx(
        'group absolute inset-y-0 -left-1.5 z-11 w-3 cursor-col-resize touch-none select-none outline-hidden [app-region:no-drag]',
        'any-pointer-coarse:-left-3 any-pointer-coarse:w-6',
      )}
    >
      {/* Follows the pointer: a tooltip can't be anchored to an element as tall as the window. */}
      <span
        ref={tipRef}
        data-tip={dragging ? undefined : collapsed ? RESIZER_COPY.open : RESIZER_COPY.resize}
        className="absolute inset-x-0 h-8"
      />
      <div
        className={cx(
          'pointer-events-none mx-auto h-full w-0.5 bg-accent transition-opacity duration-80 group-hover:opacity-100 group-focus-visible:opacity-100',
          !dragging && 'opacity-0',
        )}
      />
    </div>
  )
}
