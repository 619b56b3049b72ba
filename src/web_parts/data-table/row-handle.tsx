import { ArrowDownToLine, ArrowUpToLine, EllipsisVertical, Trash2 } from 'lucide-react'
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { StripIcon } from '../../renderer/shared/icons/strip-icon'
import { useLatest } from '../../renderer/shared/use-latest'
import { TableMenu, type TableMenuItem } from './table-menu'
import type { TableProps } from './table-props'

/** The pointer's way from the row to the handle. */
const TRAVEL_MS = 150

const ROW_MENU_COPY = {
  options: (index: number) => `Row ${index + 1} options`,
  before: 'Insert before',
  after: 'Insert after',
  remove: 'Delete row',
}

export type MenuRow = {
  readonly id: string
  readonly index: number
  readonly element: HTMLElement
  /** The handle was asked for by a key, and takes the focus. */
  readonly byKey: boolean
}

/** The row that the handle belongs to. It stays while the pointer travels to the handle. */
export function useMenuRow() {
  const [row, setRow] = useState<MenuRow | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  const enter = useCallback((next?: MenuRow) => {
    clearTimeout(timer.current)
    if (next) setRow(next)
  }, [])
  const leave = useCallback(() => {
    clearTimeout(timer.current)
    timer.current = setTimeout(() => setRow(null), TRAVEL_MS)
  }, [])
  return { row, enter, leave }
}

type RowHandleProps = Pick<TableProps<unknown>, 'onInsertRow' | 'onDeleteRow'> & {
  readonly row: MenuRow
  readonly onEnter: () => void
  readonly onLeave: () => void
}

/** The row's options, at the middle of its left edge. */
export function RowHandle({ row, onEnter, onLeave, onInsertRow, onDeleteRow }: RowHandleProps) {
  const { id, index, element, byKey } = row
  const triggerRef = useRef<HTMLButtonElement>(null)
  const isMenuOpen = useRef(false)
  const { left, top, height } = element.getBoundingClientRect()

  const latestLeave = useLatest(onLeave)
  const leave = useCallback(() => {
    if (!isMenuOpen.current) latestLeave.current()
  }, [latestLeave])
  useEffect(() => {
    window.addEventListener('scroll', leave, true)
    return () => window.removeEventListener('scroll', leave, true)
  }, [leave])
  useLayoutEffect(() => {
    if (byKey) triggerRef.current?.focus()
  }, [byKey])

  const items: TableMenuItem[] = []
  if (onInsertRow) {
    items.push(
      {
        label: ROW_MENU_COPY.before,
        icon: <StripIcon icon={ArrowUpToLine} />,
        onSelect: () => onInsertRow(index, 'before'),
      },
      {
        label: ROW_MENU_COPY.after,
        icon: <StripIcon icon={ArrowDownToLine} />,
        onSelect: () => onInsertRow(index, 'after'),
      },
    )
  }
  if (onDeleteRow) {
    items.push({
      label: ROW_MENU_COPY.remove,
      icon: <StripIcon icon={Trash2} />,
      onSelect: () => onDeleteRow(id, index),
      destructive: true,
    })
  }

  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: it holds the handle while the pointer is over it.
    <div
      style={{ left, top: top + height / 2 }}
      onPointerEnter={onEnter}
      onPointerLeave={leave}
      onBlur={leave}
      className="fixed z-40 -translate-1/2"
    >
      <TableMenu
        items={items}
        ariaLabel={ROW_MENU_COPY.options(index)}
        triggerRef={triggerRef}
        onOpenChange={(isOpen) => {
          isMenuOpen.current = isOpen
          if (!isOpen) leave()
        }}
        trigger={<StripIcon icon={EllipsisVertical} size={12} />}
        triggerClassName="touch-target grid h-6 w-2 place-items-center overflow-hidden rounded-full border border-border bg-elevated text-secondary shadow-card hover:text-primary"
      />
    </div>,
    document.body,
  )
}
