/*
 * Draws the last step of the header's path as a button with a menu of nearby lists and folders,
 * and hands the chosen scope to `onOpen`. The items are built from the placed scope on each
 * render, and the same array gives the popup its item count and each row its index, so the two
 * agree. Which lists appear depends on how deep the open place is.
 */
import type { TreeFolder } from '../../../bridge/tasks/space-tree'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { cx } from '../../shared/cx'
import { MenuItem, PopupMenu } from '../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../shared/overlays/use-popup-menu'
import { TaskIcon } from '../common/task-icon'
import { allListsIn, listPath } from '../common/task-labels'
import { TASKS_COPY } from '../common/tasks-copy'
import { folderScope, listScope, type PlacedScope, scopeKey } from './placed-scope'

/** A button in the header's path. */
export const CRUMB_CLASS =
  'flex min-h-7 min-w-0 items-center gap-1 rounded-control px-1.5 -outline-offset-2 transition-colors duration-80 hover:bg-hover hover:text-primary chosen:bg-selected chosen:text-primary any-pointer-coarse:min-h-11'

type AllListsItem = {
  readonly label: string
  readonly icon: 'listDots' | 'layers' | 'folder'
  /**
   * Also gives the row its React key through `scopeKey`, so two items must not share a scope.
   */
  readonly scope: TaskScope
  readonly ruleAbove: boolean
}

/** The last level of the path. It jumps to a neighbouring list, or to a folder of the same space. */
export function AllListsMenu({ placed, onOpen }: { placed: PlacedScope; onOpen: (scope: TaskScope) => void }) {
  const items = menuItems(placed)
  const menu = usePopupMenu({ itemCount: items.length, align: 'left' })
  return (
    <div {...menu.rootProps} className="flex min-w-0">
      <button
        type="button"
        {...menu.triggerProps}
        className={cx(CRUMB_CLASS, placed.list ? 'text-secondary' : 'text-muted')}
      >
        <span dir="auto" data-tip-cut className="truncate">
          {placed.list?.name ?? TASKS_COPY.allLists}
        </span>
        <TaskIcon name="caret" className="size-3.5" />
      </button>
      {menu.open && (
        <PopupMenu menu={menu} label={TASKS_COPY.allLists} width="choices">
          {items.map(({ icon, scope, ...item }, index) => (
            <MenuItem
              key={scopeKey(scope)}
              menu={menu}
              index={index}
              icon={<TaskIcon name={icon} />}
              onSelect={() => onOpen(scope)}
              {...item}
            />
          ))}
        </PopupMenu>
      )}
    </div>
  )
}

/** The lists beside or inside the place, then the space's folders, the place's own first. */
export function menuItems(placed: PlacedScope): readonly AllListsItem[] {
  const { space, folder: own } = placed
  // A list's name gets its folder's name in front only when the lists come from several holders
  // and its folder has a `row`. In a whole space, a list Plan in the folder Acme shows both names.
  // With Acme open there is one holder, and it shows as Plan.
  const holders = holdersOf(placed)
  // Two clients' lists often have one name.
  const lists = holders.flatMap(({ name: folder, row, lists }) =>
    lists.map(({ id, name }) => ({ id, name: row && holders.length > 1 ? listPath(folder, name) : name })),
  )
  // The place's own folder is put first and then left out of the rest, or it would appear twice.
  // The comparison is by object, so `own` has to come from the same tree as `space.folders`. Other
  // folders without a `row` get no item.
  const folders = [...(own ? [own] : []), ...space.folders.filter((folder) => folder.row && folder !== own)]
  // The rule separates the two groups, so only the first folder has it, and only if lists come
  // before it: with two lists and three folders it is above the third item.
  return [
    ...lists.map(
      ({ id, name }): AllListsItem => ({
        label: name,
        icon: 'listDots',
        scope: listScope(space.id, id),
        ruleAbove: false,
      }),
    ),
    ...folders.map(
      (folder, index): AllListsItem => ({
        label: folder === own ? allListsIn(folder.name) : folder.name,
        icon: folder === own ? 'layers' : 'folder',
        scope: folderScope(space.id, folder.id),
        ruleAbove: index === 0 && lists.length > 0,
      }),
    ),
  ]
}

function holdersOf({ space, folder, list }: PlacedScope): readonly TreeFolder[] {
  // An open folder offers its own lists. A list with no placed folder offers its siblings, from
  // whichever folder holds that same list object. With neither, the lists of the whole space are
  // offered.
  if (folder) return [folder]
  return list ? space.folders.filter(({ lists }) => lists.includes(list)) : space.folders
}
