import { useMemo, useState } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { WebPartRoot } from '../../kit/web-part-root'
import { WorkspaceQueryProvider } from '../../runtime/query/workspace-query-provider'
import { SegmentedChoice } from '../blocks/segmented-choice'
import { type BoardFetch, BoardFetchProvider } from '../contract/board-fetch'
import { CapacityCockpitBoard } from './capacity/capacity-cockpit-board'
import { COCKPIT_PEOPLE_REVIEW_ENDPOINT } from './people/use-people-review'
import { SAMPLE_CAPACITY, SAMPLE_COCKPIT_V10, SAMPLE_ROLE_PERFORMANCE, samplePeopleReview } from './sample-cockpits'
import { newYorkMonthKey } from './v10/cockpit-months'
import { CockpitV10Entry } from './v10/cockpit-v10-board'

export const TITLE = 'Cockpits of an agency'

const SLOW_MS = 2000

/** What the server does with the reads of an open board. */
const ANSWERS = [
  { value: 'ready', label: 'Answers' },
  { value: 'slow', label: 'Slow' },
  { value: 'lost', label: 'Lost' },
  { value: 'partial', label: 'Partial' },
  { value: 'unreadable', label: 'Unreadable' },
  { value: '403', label: '403' },
  { value: '409', label: '409' },
  { value: '500', label: '500' },
] as const
type Answer = (typeof ANSWERS)[number]['value']

export function Section() {
  const [answer, setAnswer] = useState<Answer>('ready')
  // The key ties the boards to the chosen answer: a new choice unmounts them, so open tabs and the
  // providers start afresh.
  return (
    <WebPartRoot className="grid gap-8">
      <Specimen title="The server">
        <SegmentedChoice label="The server" options={ANSWERS} value={answer} onChange={setAnswer} />
      </Specimen>
      <CockpitServer key={answer} answer={answer} />
    </WebPartRoot>
  )
}

/** Every answer gets boards of its own, which read it when their tabs are opened. */
function CockpitServer({ answer }: { readonly answer: Answer }) {
  // Memoised, so a render with the same answer gives the provider the same function again.
  const send = useMemo(() => answering(answer), [answer])
  return (
    <BoardFetchProvider value={send}>
      <WorkspaceQueryProvider workspaceId="gallery">
        <Specimen title="The capacity cockpit">
          <div className="w-full">
            <CapacityCockpitBoard title="Capacity" tag={null} cockpit={SAMPLE_CAPACITY} />
          </div>
        </Specimen>
        <Specimen title="With the people review">
          <div className="w-full">
            <CockpitV10Entry title="People" served={SAMPLE_COCKPIT_V10} saved={false} />
          </div>
        </Specimen>
      </WorkspaceQueryProvider>
    </BoardFetchProvider>
  )
}

/**
 * The checks run from the most special answer down. 'slow' waits and then goes on to the normal
 * reply, while 'lost' rejects with a TypeError, as fetch does when no response comes.
 */
function answering(answer: Answer): BoardFetch {
  return async (address) => {
    if (answer === 'slow') await new Promise((resolve) => setTimeout(resolve, SLOW_MS))
    if (answer === 'lost') throw new TypeError('Failed to fetch')
    // The status is 200, so this tries out the parsing of the body and not the handling of a
    // status.
    if (answer === 'unreadable') return Response.json({ peopleReview: null })
    // Number turns '403' into 403 but a word such as 'ready' into NaN, which is falsy, so words go
    // on to the sample data.
    const status = Number(answer)
    if (status) return Response.json({}, { status })
    // Compared by its start, since a query may follow the endpoint. 'partial' changes the people
    // review alone; role performance then answers as usual.
    return address.startsWith(COCKPIT_PEOPLE_REVIEW_ENDPOINT)
      ? Response.json({ peopleReview: samplePeopleReview(newYorkMonthKey(Date.now()), answer === 'partial' ? 2 : 0) })
      : Response.json({ rolePerformance: SAMPLE_ROLE_PERFORMANCE })
  }
}
