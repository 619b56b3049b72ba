import { useMemo } from 'react'
import { A2uiPrintUnsupported } from '../../charts/card/card-notes'
import { CapacityCockpitBoard } from '../../cockpits/capacity/capacity-cockpit-board'
import { parseCapacityCockpitPayload } from '../../cockpits/capacity/capacity-cockpit-view'
import { CockpitV10Entry } from '../../cockpits/v10/cockpit-v10-board'
import { parseCockpitV10Payload } from '../../cockpits/v10/cockpit-v10-served'
import type { BoundViewProps } from '../../surface/board-view'

// The leadership board itself: Not built yet.
export function BoardLeadershipBoard({ node, title, data }: BoundViewProps<'LeadershipBoard'>) {
  const served = useMemo(() => parseCockpitV10Payload(data), [data])
  const cockpit = useMemo(() => parseCapacityCockpitPayload(data), [data])
  if (served) return <CockpitV10Entry title={title} served={served} saved={false} />
  if (cockpit) return <CapacityCockpitBoard title={title} tag={node.tag ?? null} cockpit={cockpit} />
  return <A2uiPrintUnsupported title={title} />
}
