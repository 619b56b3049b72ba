/*
 * Makes a header cell sortable and repeats its sideways shift as a property on the table, from
 * which the body cells below take theirs. The whole cell is what is measured and moved, but the
 * drag starts from the grip alone: the cell hands its sortable state to `children`, which can pass
 * it on to the grip button.
 */
import { useSortable } from '@dnd-kit/sortable'
import { CSS } from '@dnd-kit/utilities'
import { GripVertical } from 'lucide-react'
import { type ComponentProps, type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { COLUMN_DRAG_COPY } from './column-drag-copy'
import { shiftProperty } from './column-drag-rules'

export type ColumnGrip = Pick<
  ReturnType<typeof useSortable>,
  'attributes' | 'listeners' | 'isDragging' | 'setActivatorNodeRef'
>

type SortableHeaderCellProps = Omit<ComponentProps<'th'>, 'children' | 'ref'> & {
  /**
   * It is the sortable id, so it must equal the key listed in the sortable context around it.
   */
  readonly columnKey: string
  /** Among the cells of its row, from 1. */
  readonly position: number
  readonly register: (cell: HTMLElement | null) => void
  readonly children: (grip: ColumnGrip) => ReactNode
}

/** A header cell that makes way for others, and tells the cells below how far. */
export function SortableHeaderCell(props: SortableHeaderCellProps) {
  const { columnKey, position, register, children, className, ...cell } = props
  const ref = useRef<HTMLElement>(null)
  const sortable = useSortable({ id: columnKey })
  const { setNodeRef, transform, transition, isDragging, isSorting } = sortable
  // Null outside a drag, or when this cell has no need to move. The property is then absent and
  // the body cells rest.
  const shift = isSorting && transform ? transform.x : null

  // A layout effect, so that header and body move in the same paint. The cleanup removes the old
  // property before a new shift or position is written.
  useLayoutEffect(() => {
    const table = ref.current?.closest('table')
    if (!table || shift === null) return
    table.style.setProperty(shiftProperty(position), `${shift}px`)
    return () => {
      table.style.removeProperty(shiftProperty(position))
    }
  }, [shift, position])

  // One element serves three holders: the search for the table, the drag kit's measuring, and the
  // owner. Each is given null when the cell goes.
  function attach(element: HTMLTableCellElement | null) {
    ref.current = element
    setNodeRef(element)
    register(element)
  }
  // The drag's transform and transition come after the caller's style and win over it. The class
  // for reduced motion is marked important, as it has to beat that inline transition.
  return (
    <th
      ref={attach}
      {...cell}
      data-column-dragging={isDragging || undefined}
      style={{ ...cell.style, transform: CSS.Translate.toString(transform), transition }}
      className={cx(className, 'motion-reduce:transition-none!', isDragging && 'opacity-40')}
    >
      {children(sortable)}
    </th>
  )
}

type ActiveColumnGripProps = { readonly grip: ColumnGrip; readonly name: string; readonly className?: string }

export function ActiveColumnGrip({ grip, name, className }: ActiveColumnGripProps) {
  const { attributes, listeners, isDragging, setActivatorNodeRef } = grip
  /** The page's own shortcuts don't see keys pressed here. Those of a drag are followed on the window. */
  function onKeyDown(event: KeyboardEvent) {
    // This handler replaces the one spread from `listeners`, so it must pass the key on, or Space
    // would never pick the column up.
    listeners?.onKeyDown?.(event)
    // `isDragging` is still false for the press that starts a drag, so that one is stopped too.
    if (!isDragging) event.stopPropagation()
  }
  return (
    <button
      ref={setActivatorNodeRef}
      type="button"
      {...attributes}
      {...listeners}
      onKeyDown={onKeyDown}
      aria-label={COLUMN_DRAG_COPY.grip(name)}
      data-tip={COLUMN_DRAG_COPY.hint}
      data-column-move-handle
      className={cx(
        'grid h-6 w-3 shrink-0 cursor-grab touch-none place-items-center rounded-tick text-muted -outline-offset-2 hover:text-primary',
        className,
      )}
    >
      <StripIcon icon={GripVertical} size={12} />
    </button>
  )
}
