import type { PlaceTarget } from '../../../bridge/tasks/space-tree'
import type { TableRead } from './table-read'

export type TableViewClientProps = TableRead & {
  readonly spaceId: string
  /** Only of a folder. */
  readonly folderId: string | null
  /** The place whose column layout is kept. */
  readonly layoutScope: PlaceTarget
  readonly currentUserId: string
}

// Not built yet.
export function TableViewClient(_props: TableViewClientProps) {
  return null
}
