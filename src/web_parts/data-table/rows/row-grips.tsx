/*
 * Draws the handle at the left edge of a table row in three forms: one that starts a drag, one for
 * a locked table and one for a row that stays put. The active form hands dnd-kit the row's id,
 * zone, table and lookups as drag data, so that drop code can work from the drag alone. The button
 * starts the drag, while the surrounding table row is the element registered as dragged.
 */
import { useDraggable } from '@dnd-kit/core'
import { GripVertical } from 'lucide-react'
import { type KeyboardEvent, type MouseEvent, useCallback } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { type RowDragData, type RowLookups, rowDragId, useRowDndMarks } from './row-dnd-context'
import { ROW_DND_COPY } from './row-dnd-copy'

const GRIP_CLASS =
  'absolute inset-y-0 left-0 grid w-4 place-items-center text-muted opacity-0 -outline-offset-2 focus-visible:opacity-100 group-focus-within/row:opacity-100 group-hover/row:opacity-100 any-pointer-coarse:opacity-100'

type RowDragGripProps = {
  readonly rowId: string
  readonly zoneKey: string
  readonly containerKey: string
  readonly lookups: RowLookups
  readonly title: string
}

/** It lifts the whole row that it stands in. */
export function RowDragGrip({ rowId, zoneKey, containerKey, lookups, title }: RowDragGripProps) {
  const { busy } = useRowDndMarks()(rowId)
  const data: RowDragData = { type: 'row', rowId, zoneKey, containerKey, lookups }
  const { attributes, listeners, setNodeRef, setActivatorNodeRef, isDragging } = useDraggable({
    id: rowDragId(containerKey, rowId),
    data,
    disabled: busy,
  })
  const attach = useCallback(
    (grip: HTMLElement | null) => {
      // The button becomes the activator and the nearest tr the dragged node. On unmount grip is
      // null, and both refs are cleared.
      setActivatorNodeRef(grip)
      setNodeRef(grip?.closest('tr') ?? null)
    },
    [setActivatorNodeRef, setNodeRef],
  )
  /** The page's own shortcuts don't see keys pressed here. Those of a drag are followed on the window. */
  function onKeyDown(event: KeyboardEvent) {
    // The JSX sets onKeyDown after spreading the listeners, which replaces dnd-kit's own handler.
    // Without this call no drag could start from the keyboard.
    listeners?.onKeyDown?.(event)
    // isDragging comes from the last render, so the press that lifts the row is still stopped here
    // and later ones bubble up.
    if (!isDragging) event.stopPropagation()
  }
  // A busy grip is marked aria-disabled, not disabled, so it keeps the focus and can show why it
  // waits.
  const hint = busy ? ROW_DND_COPY.busyHint : ROW_DND_COPY.handleHint
  return (
    <button
      ref={attach}
      type="button"
      {...attributes}
      {...listeners}
      onKeyDown={onKeyDown}
      onClick={stop}
      aria-disabled={busy || undefined}
      aria-label={ROW_DND_COPY.grip(title)}
      aria-description={busy ? hint : undefined}
      data-tip={hint}
      data-busy={busy || undefined}
      data-row-drag-handle
      className={cx(GRIP_CLASS, 'touch-none', busy ? 'cursor-progress' : 'cursor-grab hover:text-primary')}
    >
      <StripIcon icon={GripVertical} size={14} />
    </button>
  )
}

/** No row can be moved now. */
export function LockedRowGrip({ reason }: { readonly reason: string }) {
  // It stays focusable so that the reason can be reached by keyboard. Tab alone is let through,
  // and other keys and clicks end here.
  return (
    <button
      type="button"
      aria-disabled="true"
      aria-label={reason}
      data-tip={reason}
      data-row-drag-handle-locked
      onClick={stop}
      onKeyDown={(event) => event.key !== 'Tab' && event.stopPropagation()}
      className={cx(GRIP_CLASS, 'cursor-not-allowed')}
    >
      <StripIcon icon={GripVertical} size={14} />
    </button>
  )
}

/** This row can't be moved. */
export function DisabledGrip({ reason }: { readonly reason: string }) {
  // The native disabled attribute takes this one out of the tab order, so it needs no handlers.
  return (
    <button
      type="button"
      disabled
      aria-disabled="true"
      aria-label={reason}
      data-tip={reason}
      data-row-drag-handle-disabled
      className={cx(GRIP_CLASS, 'cursor-not-allowed')}
    >
      <StripIcon icon={GripVertical} size={14} />
    </button>
  )
}

/**
 * The grips above read this constant when they render, after the module has been evaluated.
 */
const stop = (event: MouseEvent) => event.stopPropagation()
