/*
 * Renders one row of the tree: a collapse button or a spacer, a button with the name, and two tool
 * buttons that show on hover, on focus or with a coarse pointer. The row keeps no state of its
 * own. It asks the roles store by its key whether it is current, the tab stop, a drop target or
 * has a panel open, and sends each act up through `handlers` with that key, the item or its scope.
 * The root element is at once tree item, drag source and drop target, so the order in which its
 * props are spread matters.
 */
import { useDraggable } from '@dnd-kit/core'
import { type KeyboardEvent, type MouseEvent, memo } from 'react'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { cx } from '../../shared/cx'
import { isMenuKey } from '../../shared/overlays/is-menu-key'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { collapseLabel } from '../common/task-labels'
import { ownPlace, scopeOf } from '../screen/placed-scope'
import { Mark } from '../structure/place-marks'
import { ENTITY_OF, rowActionsLabel } from '../structure/structure-copy'
import { ADD_LABELS } from './new-child'
import { draggable } from './row-drop'
import { type RowRolesStore, useHasRole } from './row-roles'
import { useTreeDropRow } from './task-drop'
import { ROW_KEY_ATTRIBUTE } from './tree-drag'
import type { TreeItem, TreeNode } from './tree-model'
import { type PopoverAnchor, pointBelow } from './tree-popover'

/**
 * Indexed by depth, so depth 1 gets `pl-4.5` and is announced as level 2. A fourth level would
 * need an entry here, as `INDENTS[3]` is undefined.
 */
const INDENTS = ['pl-0.5', 'pl-4.5', 'pl-8.5']
/**
 * The spacer of a list row, `w-6` or `w-11`, has to keep the widths set here, or the names of
 * lists no longer line up with those of folders.
 */
const ROW_BUTTON_CLASS =
  'grid size-6 shrink-0 place-items-center rounded-control -outline-offset-2 hover:text-primary any-pointer-coarse:size-11'

/** What one row has opened. */
export type RowPanel =
  | { readonly kind: 'menu'; readonly key: string; readonly anchor: PopoverAnchor }
  | { readonly kind: 'add'; readonly key: string; readonly anchor: HTMLElement }

/** The same for all rows and on every render. */
export type RowHandlers = {
  /**
   * Called when the row itself takes the focus, not when a button inside it does.
   */
  readonly onFocus: (item: TreeItem) => void
  readonly onOpen: (scope: TaskScope) => void
  readonly onToggle: (key: string) => void
  /**
   * Null closes the panel that is open.
   */
  readonly onPanel: (panel: RowPanel | null) => void
}

type TreeRowProps = Pick<TreeNode, 'depth' | 'open'> & {
  readonly item: TreeItem
  readonly roles: RowRolesStore
  readonly handlers: RowHandlers
}

/**
 * `memo` skips a row whose props are the same, which works only while `item`, `roles` and
 * `handlers` keep their identity between renders. A change of role reaches the row through
 * `useHasRole` instead.
 */
export const TreeRow = memo(function TreeRow({ item, depth, open, roles, handlers }: TreeRowProps) {
  // This one id serves as role key, drag id, DOM attribute and toggle key, so all of them must go
  // on using the same value.
  const { id: key, name } = ownPlace(item)
  const isCurrent = useHasRole(roles, 'current', key)
  const isTabStop = useHasRole(roles, 'tabStop', key)
  const isDropTarget = useHasRole(roles, 'dropTarget', key)
  // Both hooks run on every render and in the same order, as React requires; neither may become
  // conditional.
  const isPanelOpen = { menu: useHasRole(roles, 'menu', key), add: useHasRole(roles, 'add', key) }
  // Without the hook's `attributes`, which would replace the row's role and tab stop.
  const { setNodeRef, listeners, isDragging } = useDraggable({ id: key, disabled: !draggable(item) })
  // A row without a list passes null rather than skipping the call, since a hook has to run in
  // every row.
  const taskDrop = useTreeDropRow(item.list?.id ?? null)
  const isParent = item.kind !== 'list'

  // Serves the right click, with the pointer's position, and the menu key, with a point below the
  // row. Without `preventDefault` the browser's own menu would open as well.
  function openMenu(event: MouseEvent | KeyboardEvent, anchor: PopoverAnchor) {
    event.preventDefault()
    event.stopPropagation()
    handlers.onPanel({ kind: 'menu', key, anchor })
  }
  /** After a click, the keys go on from this row. */
  const focusRow = ({ currentTarget }: MouseEvent) => currentTarget.parentElement?.focus()

  // A second click on the button of an open panel sends null and so closes it. The buttons share
  // the row's tab stop: Tab goes from the active row to its tools and passes by those of other
  // rows.
  const toolButton = (kind: RowPanel['kind'], icon: TaskIconName, label: string) => (
    <button
      type="button"
      aria-label={label}
      data-tip={isPanelOpen[kind] ? undefined : label}
      aria-haspopup="menu"
      aria-expanded={isPanelOpen[kind]}
      tabIndex={isTabStop ? 0 : -1}
      onClick={({ currentTarget: anchor }) => handlers.onPanel(isPanelOpen[kind] ? null : { kind, key, anchor })}
      className={cx(ROW_BUTTON_CLASS, 'text-secondary hover:bg-hover chosen:bg-selected chosen:text-primary')}
    >
      <TaskIcon name={icon} />
    </button>
  )

  return (
    <div
      ref={setNodeRef}
      role="treeitem"
      aria-label={name}
      aria-level={depth + 1}
      aria-expanded={isParent ? open : undefined}
      aria-selected={isCurrent}
      tabIndex={isTabStop ? 0 : -1}
      {...{ [ROW_KEY_ATTRIBUTE]: key }}
      {...taskDrop.attributes}
      {...listeners}
      data-dragging={isDragging || undefined}
      data-drop-target={isDropTarget || taskDrop.over || undefined}
      onFocus={({ target, currentTarget }) => target === currentTarget && handlers.onFocus(item)}
      onContextMenu={(event) => openMenu(event, { top: event.clientY, left: event.clientX })}
      onKeyDown={(event) => {
        // A menu key pressed on a button inside the row bubbles up to here and is left alone. As
        // this prop stands after `listeners`, it replaces any `onKeyDown` among them.
        if (isMenuKey(event) && event.target === event.currentTarget) openMenu(event, pointBelow(event.currentTarget))
      }}
      className={cx(
        // `relative` also lets the browser reuse a row's painting when another row changes.
        'group list-row relative flex min-h-8 select-none items-center rounded-control pr-1 -outline-offset-2 any-pointer-coarse:min-h-11',
        INDENTS[depth],
        isCurrent ? 'font-medium text-primary' : 'text-secondary hover:text-primary',
        'inset-ring-accent data-drop-target:inset-ring-2',
      )}
    >
      {isParent ? (
        <button
          type="button"
          aria-label={collapseLabel(open, name)}
          aria-expanded={open}
          tabIndex={-1}
          onClick={(event) => {
            // `focusRow` takes the button's parent, so the button must stay a direct child of the
            // row. Moving the focus also runs `handlers.onFocus` before the toggle, unless the row
            // had the focus already.
            focusRow(event)
            handlers.onToggle(key)
          }}
          className={cx(ROW_BUTTON_CLASS, 'text-muted')}
        >
          <TaskIcon name={open ? 'treeDown' : 'treeRight'} className="size-3.5" />
        </button>
      ) : (
        <span className="w-6 shrink-0 any-pointer-coarse:w-11" />
      )}
      <button
        type="button"
        aria-current={isCurrent ? 'page' : undefined}
        tabIndex={-1}
        onClick={(event) => {
          focusRow(event)
          handlers.onOpen(scopeOf(item))
        }}
        className="flex min-w-0 flex-1 items-center gap-2 self-stretch pr-1 text-start outline-hidden"
      >
        <Mark placed={item} />
        <span dir="auto" data-tip-cut className="truncate">
          {name}
        </span>
      </button>
      {taskDrop.tip && (
        <span
          aria-hidden
          className="pointer-events-none absolute top-full left-6 z-10 mt-1 max-w-[calc(100%-1.5rem)] rounded-control bg-slab px-2 py-1 text-on-slab type-caption"
        >
          {taskDrop.tip}
        </span>
      )}
      {/* They take their room from the end of the name, and only while they show. */}
      <div
        data-row-actions
        className={cx(
          'flex shrink-0 overflow-hidden opacity-100!',
          !isPanelOpen.menu &&
            !isPanelOpen.add &&
            'w-0 focus-within:w-auto group-hover:w-auto group-focus-visible:w-auto any-pointer-coarse:w-auto',
        )}
      >
        {toolButton('menu', 'dots', rowActionsLabel(ENTITY_OF[item.kind]))}
        {toolButton('add', 'treePlus', ADD_LABELS[item.kind])}
      </div>
    </div>
  )
})
