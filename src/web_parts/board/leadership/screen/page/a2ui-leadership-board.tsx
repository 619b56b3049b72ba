import { useOptionalAppQueryCache } from '../../../../runtime/query/use-app-query'
import { useA2uiBoard } from '../../../contract/board-context'
import { useA2uiLeadershipBoardEdits } from '../../board-edits-context'
import { GivenLeadershipBoard, SavedLeadershipBoard } from './leadership-boards'

type A2uiLeadershipBoardProps = {
  readonly title: string
  readonly tag: string | null
  /** What the server bound for the board's source. */
  readonly data: unknown
  /** The key of the source in the board's data. */
  readonly source?: string | null
}

/** A leadership board, whatever layout its payload asks for. In the app it shows only what it was given. */
export function A2uiLeadershipBoard({ title, tag, data, source = null }: A2uiLeadershipBoardProps) {
  const { dashboardId } = useA2uiBoard()
  const reads = useA2uiLeadershipBoardEdits()?.monthReads
  const cache = useOptionalAppQueryCache()
  if (dashboardId && reads && cache && source) {
    return <SavedLeadershipBoard {...{ title, tag, data, source, dashboardId, reads }} />
  }
  return <GivenLeadershipBoard title={title} tag={tag} data={data} />
}
