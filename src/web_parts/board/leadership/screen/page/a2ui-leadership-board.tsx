import { useMemo } from 'react'
import { useOptionalAppQueryCache } from '../../../../runtime/query/use-app-query'
import { CapacityCockpitBoard } from '../../../cockpits/capacity/capacity-cockpit-board'
import { parseCapacityCockpitPayload } from '../../../cockpits/capacity/capacity-cockpit-view'
import { CockpitV10Entry } from '../../../cockpits/v10/cockpit-v10-board'
import { parseCockpitV10Payload } from '../../../cockpits/v10/cockpit-v10-served'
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

/** A leadership board, or one of the cockpits that a payload can hold in its place. In the app it shows only what it was given. */
export function A2uiLeadershipBoard({ title, tag, data, source = null }: A2uiLeadershipBoardProps) {
  const { dashboardId } = useA2uiBoard()
  const reads = useA2uiLeadershipBoardEdits()?.monthReads
  const cache = useOptionalAppQueryCache()
  const capacityCockpit = useMemo(() => parseCapacityCockpitPayload(data), [data])
  const cockpitV10 = useMemo(() => parseCockpitV10Payload(data), [data])
  const saved = dashboardId && reads && cache && source ? { source, dashboardId, reads } : null
  if (cockpitV10) return <CockpitV10Entry title={title} served={cockpitV10} saved={saved !== null} />
  if (capacityCockpit) return <CapacityCockpitBoard title={title} tag={tag} cockpit={capacityCockpit} />
  if (saved) return <SavedLeadershipBoard key={`${dashboardId} ${source}`} {...{ title, tag, data, ...saved }} />
  return <GivenLeadershipBoard title={title} tag={tag} data={data} />
}
