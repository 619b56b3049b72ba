/*
 * Renders the visible rows of the tree and handles its focus, its keys and the panels opened from
 * a row. The open state turns the spaces into a flat list of nodes, while items finds any row's
 * data by key. Rows are memoized and learn their roles from a store, so focus, drag and panel
 * changes don't rebuild them. Panels and dialogs are drawn beside the tree, and closing a panel
 * gives the focus back to its row or button.
 */
import { type KeyboardEvent, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { TASKS_COPY } from '../common/tasks-copy'
import { scopeOf } from '../screen/placed-scope'
import { NewChildPanel } from './new-child'
import { useRowRolesStore } from './row-roles'
import { SpaceIcon } from './space-icon'
import { ROW_KEY_ATTRIBUTE, TreeDrag } from './tree-drag'
import { rovingKey, type TreeItem, treeItems, treeKeyAction, visibleNodes } from './tree-model'
import { TreeRemoveDialog } from './tree-remove-dialog'
import { type RowHandlers, type RowPanel, TreeRow } from './tree-row'
import { TreeRowMenu } from './tree-row-menu'
import type { TreeChanges } from './use-tree-changes'
import { useTreeOpen } from './use-tree-open'

type SpacesTreeProps = {
  readonly userId: string
  readonly spaces: SpaceTree
  readonly scope: TaskScope | null
  /** The same function on every render, or all rows render with each. */
  readonly onOpen: (scope: TaskScope) => void
  readonly changes: TreeChanges
}

/** The tree of spaces, folders and lists, with the one panel or dialog that a row has opened. */
export function SpacesTree({ userId, spaces, scope, onOpen, changes }: SpacesTreeProps) {
  // Its element children must match nodes one to one and in order, because rowOf finds a row by
  // its index. A wrapper or an extra element among the rows would make it pick the wrong one.
  const treeRef = useRef<HTMLDivElement>(null)
  const { isOpen, toggle } = useTreeOpen(userId, spaces, scope)
  const nodes = useMemo(() => visibleNodes(spaces, isOpen), [spaces, isOpen])
  const items = useMemo(() => treeItems(spaces), [spaces])
  // Ids of the row that had the focus last, from the inside out. The outer ones let the tab stop
  // fall back to a parent when the row itself is gone.
  const [focusPath, setFocusPath] = useState<readonly string[]>([])
  const [dropKey, setDropKey] = useState<string | null>(null)
  const [panel, setPanel] = useState<RowPanel | null>(null)
  // Keeps the item and not its key, so the dialog still has its data if the row leaves the tree
  // meanwhile.
  const [removal, setRemoval] = useState<TreeItem | null>(null)
  const [iconSpaceId, setIconSpaceId] = useState<string | null>(null)

  // The innermost id that is set: a scope with a space and a folder but no list marks the folder.
  const currentKey = scope && (scope.listId ?? scope.folderId ?? scope.spaceId)
  const tabStop = rovingKey(nodes, focusPath, currentKey)
  const panelItem = panel && items.get(panel.key)
  // Setting state while rendering makes React start this component again before it shows anything.
  // It can't loop, since panel is null the next time.
  if (panel && !panelItem) setPanel(null) // Its row has gone.
  const iconSpace = iconSpaceId !== null && items.get(iconSpaceId)?.space

  // Must stay the same object between renders, because the memoized rows below depend on it.
  const handlers = useMemo(
    (): RowHandlers => ({
      // Levels that are missing are skipped: list l1 in folder f1 of space s1 gives [l1, f1, s1],
      // and a space alone gives [s1].
      onFocus: ({ list, folder, space }) => setFocusPath([list, folder, space].flatMap((place) => place?.id ?? [])),
      onOpen,
      onToggle: toggle,
      onPanel: setPanel,
    }),
    [onOpen, toggle],
  )

  const roles = useRowRolesStore({
    current: currentKey,
    tabStop,
    dropTarget: dropKey,
    menu: panel?.kind === 'menu' ? panel.key : null,
    add: panel?.kind === 'add' ? panel.key : null,
  })
  // Neither the tab stop nor the open panel is listed as a dependency. They reach the rows through
  // the roles store, which calls just the listeners of the keys concerned.
  const rows = useMemo(
    () => (
      <TreeDrag items={items} onTarget={setDropKey} onMoved={changes.onMoved}>
        {nodes.map(({ key, depth, open }) => {
          const item = items.get(key)
          return item && <TreeRow key={key} item={item} depth={depth} open={open} roles={roles} handlers={handlers} />
        })}
      </TreeDrag>
    ),
    [nodes, items, roles, handlers, changes],
  )

  function rowOf(key: string | null): HTMLElement | null {
    // A key that isn't visible has index -1, which finds no child and so gives null.
    const row = treeRef.current?.children[nodes.findIndex((node) => node.key === key)]
    return row instanceof HTMLElement ? row : null
  }
  const focusRow = (key: string | null, options?: FocusOptions) => rowOf(key)?.focus(options)

  // The focus doesn't get lost with a row that was archived or deleted.
  const hasLostRow = focusPath.length > 0 && focusPath[0] !== tabStop
  // An effect event sees the newest tabStop without making the effect run again for it. The focus
  // moves only if the keyboard is still in here, so it isn't taken from another part of the
  // window.
  const focusTabStop = useEffectEvent(() => keyboardStillIn() && focusRow(tabStop))
  useEffect(() => {
    if (hasLostRow) focusTabStop()
  }, [hasLostRow])

  function onKeyDown(event: KeyboardEvent) {
    const { target, altKey, ctrlKey, metaKey } = event
    // Combinations with a modifier are left to others, and so are keys pressed on the action
    // buttons within a row.
    if (altKey || ctrlKey || metaKey || !(target instanceof Element) || target.closest('[data-row-actions]')) return
    const at = target.closest(`[${ROW_KEY_ATTRIBUTE}]`)?.getAttribute(ROW_KEY_ATTRIBUTE) ?? tabStop
    const action = at === null ? null : treeKeyAction(nodes, at, event.key)
    const item = action && items.get(action.key)
    // Returning before preventDefault leaves a key that means nothing here with its normal effect.
    if (!action || !item) return
    event.preventDefault()
    if (action.type === 'focus') focusRow(action.key)
    else if (action.type === 'toggle') toggle(action.key)
    else onOpen(scopeOf(item))
  }

  /** A change may end after its panel was closed, and must then leave the focus and any other panel alone. */
  const openPanel = useRef(panel)
  // The ref follows after the commit, while closePanel keeps the panel of its own render. If a
  // creation begun in panel A ends when B is open, A's closePanel compares A with B and does
  // nothing.
  useEffect(() => {
    openPanel.current = panel
  }, [panel])
  function closePanel() {
    if (!panel || openPanel.current !== panel) return
    setPanel(null)
    // The add panel gives the focus back to the element it was opened from, the menu to its row.
    // Neither may scroll the column.
    if (panel.kind === 'add') panel.anchor.focus({ preventScroll: true })
    else focusRow(panel.key, { preventScroll: true })
  }

  // The panels are keyed by row, so opening one on another row starts with fresh state and not
  // with a name typed for the former.
  return (
    <>
      <div ref={treeRef} role="tree" aria-label={TASKS_COPY.spaces} onKeyDown={onKeyDown}>
        {rows}
      </div>
      {panel?.kind === 'menu' && panelItem && (
        <TreeRowMenu
          key={panel.key}
          item={panelItem}
          anchor={panel.anchor}
          changes={changes}
          onRemove={() => setRemoval(panelItem)}
          onChangeIcon={() => setIconSpaceId(panelItem.space.id)}
          onClose={closePanel}
        />
      )}
      {panel?.kind === 'add' && panelItem && (
        <NewChildPanel
          key={panel.key}
          item={panelItem}
          anchor={panel.anchor}
          onClose={closePanel}
          onCreated={changes.onCreated}
        />
      )}
      {iconSpace && (
        <SpaceIcon
          key={iconSpace.id}
          space={iconSpace}
          anchor={rowOf(iconSpace.id)}
          onChanged={changes.onChanged}
          onClose={() => setIconSpaceId(null)}
        />
      )}
      {removal && <TreeRemoveDialog item={removal} onClose={() => setRemoval(null)} changes={changes} />}
    </>
  )
}
