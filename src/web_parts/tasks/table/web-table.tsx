/*
 * Puts the table client inside an inline page frame and spreads an earlier read into its props.
 * The scope goes down in two forms: as space and folder ids, where the folder is dropped once a
 * list is chosen, and as the one place that the layout belongs to.
 */
import type { PlaceTarget } from '../../../bridge/tasks/space-tree'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { WebPageFrame } from '../web-page-frame'
import type { TableRead } from './table-read'
import { TableViewClient } from './table-view-client'

type WebTableProps = {
  readonly scope: TaskScope
  readonly read: TableRead
  readonly workspaceId: string
  readonly userId: string
  readonly hiddenIds?: ReadonlySet<string>
  readonly isOutdated: boolean
}

/** The Table of a place. */
export function WebTable({ scope, read, workspaceId, userId, hiddenIds, isOutdated }: WebTableProps) {
  return (
    <WebPageFrame workspaceId={workspaceId} inline>
      <TableViewClient
        {...read}
        spaceId={scope.spaceId}
        folderId={scope.listId === null ? scope.folderId : null}
        layoutScope={layoutScopeOf(scope)}
        currentUserId={userId}
        hiddenIds={hiddenIds}
        isOutdated={isOutdated}
      />
    </WebPageFrame>
  )
}

/**
 * The narrowest place wins. A scope with folder f1 and list l1 gives the list l1; without the list
 * it gives f1.
 */
function layoutScopeOf({ spaceId, folderId, listId }: TaskScope): PlaceTarget {
  if (listId !== null) return { kind: 'list', id: listId }
  return folderId === null ? { kind: 'space', id: spaceId } : { kind: 'folder', id: folderId }
}
