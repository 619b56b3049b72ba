/*
 * Shows the saved sample board in either of two layouts, each in a frame with its own server. The
 * frame hands its payload to `withClients`, which can swell the client list before the board draws
 * it.
 */
import { useState } from 'react'
import { WebPartRoot } from '../../../kit/web-part-root'
import { SegmentedChoice } from '../../blocks/segmented-choice'
import { isRecord } from '../../contract/bound-answer'
import { buildLeadershipBoardFromSource } from '../payload/build-board-from-source'
import { leadershipBoardEditingOf } from '../payload/leadership-payload'
import { A2uiLeadershipBoard } from '../screen/page/a2ui-leadership-board'
import { SavedBoardFrame } from './saved-board-frame'
import { SAMPLE_SOURCE } from './saved-board-server'

export const TITLE = 'A saved leadership board'

const LAYOUTS = [
  { value: 'classic', label: 'Classic' },
  { value: 'cockpit', label: 'Cockpit' },
] as const

export function Section() {
  // The layout is also the frame's key, so switching it mounts a new frame and drops the changes
  // saved in the old one.
  const [layout, setLayout] = useState<(typeof LAYOUTS)[number]['value']>('classic')
  return (
    <WebPartRoot className="grid min-w-0 gap-8">
      <SegmentedChoice label="Layout" options={LAYOUTS} value={layout} onChange={setLayout} />
      <SavedBoardFrame key={layout} cockpit={layout === 'cockpit'}>
        {(payload) => (
          <A2uiLeadershipBoard title="Leadership" tag="Sample" data={withClients(payload)} source={SAMPLE_SOURCE} />
        )}
      </SavedBoardFrame>
    </WebPartRoot>
  )
}

/** The benchmarks ask for more clients. */
function withClients(payload: unknown): unknown {
  // A missing entry gives 0 and a text gives NaN; both leave the payload as it came.
  const count = Number(sessionStorage.getItem('gallery-rows'))
  const editing = leadershipBoardEditingOf(payload)
  if (!count || !editing || !isRecord(payload)) return payload
  const { current } = editing
  const { clients } = current.input
  // Goes round the clients: with three of them, position 3 is the first again. The position is
  // added to the id ('harbour-0', 'harbour-3') to keep ids unique.
  const many = Array.from({ length: count }, (_, at) => {
    const client = clients[at % clients.length]
    return client ? [{ ...client, clientId: `${client.clientId}-${at}` }] : []
  }).flat()
  const crowded = { ...editing, current: { ...current, input: { ...current.input, clients: many } } }
  // The board was built from the short list, so it is built again to match the longer one.
  return { ...payload, editing: crowded, board: buildLeadershipBoardFromSource(crowded, { cockpit: false }) }
}
