/*
 * Lays out the side column: the recurring entry, the heading with its button, the tree and the
 * archive entry. The state of the tree read picks between skeleton, failure and tree, while a
 * failed refresh is told below without taking the tree away. Exactly one thing should look
 * current, so the tree loses its scope while one of the two other pages is open.
 */
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { COLUMN_ROW_CLASS } from '../../shared/layout/column-row-class'
import { FailedNote } from '../../shared/states/failed-state'
import { RefreshFailedNote } from '../../shared/states/refresh-failed-note'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { TASKS_COPY } from '../common/tasks-copy'
import type { TasksRead } from '../common/use-tasks-read'
import { STRUCTURE_COPY } from '../structure/structure-copy'
import { TASK_PAGES_COPY } from '../web/task-pages-copy'
import { SpacesTree } from './spaces-tree'
import type { TreeChanges } from './use-tree-changes'

/**
 * The rows also serve as React keys, so no two may be equal. The smaller indent stands for a space
 * and the larger one for what lies in it.
 */
const SKELETON_ROWS = ['ml-2 w-32', 'ml-6 w-40', 'ml-6 w-28', 'ml-2 w-36']

type SpacesColumnProps = {
  readonly userId: string
  /**
   * Holds the read as well as its data: retry serves both the failed first read and a failed
   * refresh.
   */
  readonly tree: TasksRead<SpaceTree>
  readonly scope: TaskScope | null
  readonly onOpen: (scope: TaskScope) => void
  readonly changes: TreeChanges
  /** Null for somebody who may not create spaces. */
  readonly onNewSpace: (() => void) | null
  /**
   * Whether the recurring page is open, and how to open it. Its entry stands outside the scrolling
   * part, so it can be used while the tree is loading or has failed.
   */
  readonly recurring: { readonly open: boolean; readonly onOpen: () => void }
  readonly archivedOpen: boolean
  /**
   * Its entry comes after the tree and appears only when the tree is ready.
   */
  readonly onArchived: () => void
}

/** The column of the tasks area. */
export function SpacesColumn({ tree, scope, onNewSpace, recurring, ...props }: SpacesColumnProps) {
  // What is left in treeProps goes to SpacesTree as it is: userId, onOpen and changes. A prop
  // added to this component ends up there too unless it is taken out here or above.
  const { archivedOpen, onArchived, ...treeProps } = props
  // A first read that failed shows in state, and reading then marks its retry as busy. A refresh
  // that failed shows in refreshFailed, and the tree stays usable if its state is still ready.
  const { state, reading, retry, refreshFailed } = tree
  // With a list as scope and the recurring page open, SpacesTree gets null and marks no row, and
  // the recurring entry has aria-current instead. Once that page closes, the same scope marks its
  // row again.
  return (
    <nav aria-label={TASKS_COPY.spaces} className="flex min-h-0 flex-1 flex-col">
      <div className="px-2 pb-2">
        <ColumnEntry icon="repeat" current={recurring.open} onClick={recurring.onOpen}>
          {TASK_PAGES_COPY.recurring}
        </ColumnEntry>
      </div>
      <div className="flex min-h-8 shrink-0 items-center justify-between pt-1.5 pr-2.5 pl-4">
        <p aria-hidden className="text-secondary type-label">
          {TASKS_COPY.spaces}
        </p>
        {onNewSpace && (
          <IconButton
            size="icon-small"
            label={STRUCTURE_COPY.newSpace}
            aria-haspopup="dialog"
            className="-my-px"
            onClick={onNewSpace}
          >
            <TaskIcon name="treePlus" />
          </IconButton>
        )}
      </div>
      {/* An opaque background lets the compositor scroll this without repainting. */}
      <div className="relative min-h-0 flex-1 overflow-y-auto bg-side px-2 pb-4 contain-strict">
        {state.status === 'loading' && <TreeSkeleton />}
        {state.status === 'failed' && (
          <FailedNote className="px-2 pt-1" busy={reading} onRetry={retry}>
            {TASKS_COPY.spacesFailed}
          </FailedNote>
        )}
        {state.status === 'ready' && (
          <>
            <SpacesTree spaces={state.data} scope={archivedOpen || recurring.open ? null : scope} {...treeProps} />
            <ColumnEntry icon="archive" current={archivedOpen} className="mt-4" onClick={onArchived}>
              {STRUCTURE_COPY.archivedSpaces}
            </ColumnEntry>
          </>
        )}
      </div>
      {refreshFailed && (
        <div className="border-border border-t px-4 py-2">
          <RefreshFailedNote text={TASKS_COPY.refreshFailed} onRetry={retry} />
        </div>
      )}
    </nav>
  )
}

type ColumnEntryProps = {
  readonly icon: TaskIconName
  /**
   * Sets aria-current, and the bold style hangs on that attribute. Undefined removes it, so look
   * and meaning can't drift apart.
   */
  readonly current: boolean
  readonly className?: string
  readonly onClick: () => void
  readonly children: string
}

/** Opens a page that belongs to no space. */
function ColumnEntry({ icon, current, className, onClick, children }: ColumnEntryProps) {
  // The entry is a plain button outside the element with the tree role, so the arrow keys of the
  // tree don't reach it.
  return (
    <button
      type="button"
      aria-current={current ? 'page' : undefined}
      onClick={onClick}
      className={cx(COLUMN_ROW_CLASS, 'aria-[current=page]:font-medium aria-[current=page]:text-primary', className)}
    >
      <TaskIcon name={icon} className="size-4 text-muted" />
      {children}
    </button>
  )
}

function TreeSkeleton() {
  // Stands in the same scrolling box as the tree, and only during the loading state.
  return (
    <div className="grid gap-4.5 pt-2">
      <SkeletonStatus>{TASKS_COPY.loadingSpaces}</SkeletonStatus>
      {SKELETON_ROWS.map((row) => (
        <Bone key={row} className={cx('h-3.5', row)} />
      ))}
    </div>
  )
}
