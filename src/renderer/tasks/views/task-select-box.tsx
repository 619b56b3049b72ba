import type { MouseEvent, SyntheticEvent } from 'react'
import { cx } from '../../shared/cx'
import { TickBox } from '../../shared/fields/tick-box'
import { SELECTION_COPY } from '../selection/selection-copy'

/** One task's part in the selection. `extend` ticks the range up to it. */
export type TaskSelect = { readonly on: boolean; readonly toggle: () => void; readonly extend: () => void }

const stop = (event: SyntheticEvent) => event.stopPropagation()
const keepTextUnselected = (event: MouseEvent) => event.shiftKey && event.preventDefault()

type TaskSelectBoxProps = { readonly title: string; readonly select: TaskSelect; readonly className?: string }

/** Until it is ticked, it shows only while its owner, a `list-row`, has the pointer or the focus. */
export function TaskSelectBox({ title, select, className }: TaskSelectBoxProps) {
  function onClick(event: MouseEvent) {
    if (event.shiftKey) select.extend()
    else select.toggle()
  }
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the input is inside.
    <label
      data-row-actions={select.on ? undefined : ''}
      {...{ onClick: stop, onDoubleClick: stop, onPointerDown: stop, onMouseDown: keepTextUnselected }}
      className={cx('grid size-6 shrink-0 place-items-center', className)}
    >
      <TickBox
        aria-label={SELECTION_COPY.selectTask(title)}
        checked={select.on}
        onChange={() => {}}
        onClick={onClick}
      />
    </label>
  )
}
