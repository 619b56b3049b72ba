/*
 * Runs a leadership board in the page against a server that lives in component state. The server's
 * payload goes to `children`, and the board's requests come back through the fetch provider to
 * `sendTo`, which answers, delays, loses or refuses them as the chosen mode says. The colleague's
 * buttons change the same server directly, past that mode. A new payload reaches the board through
 * `readAgain`, either from the button or when the last held save is released.
 */
import { type ReactNode, useCallback, useMemo, useRef, useState } from 'react'
import { Button } from '../../../../renderer/shared/controls/button'
import { WebLocationProvider } from '../../../../renderer/shared/web/web-location'
import { abortError, networkFailure } from '../../../../renderer/shared/web/web-response'
import { WorkspaceQueryProvider } from '../../../runtime/query/workspace-query-provider'
import { SegmentedChoice } from '../../blocks/segmented-choice'
import { A2uiBoardProvider } from '../../contract/board-context'
import { type BoardFetch, BoardFetchProvider } from '../../contract/board-fetch'
import { A2uiLeadershipBoardEditsProvider, type LeadershipBoardEdits } from '../board-edits-context'
import type { OverrideTarget } from '../overrides/leadership-override'
import { SAMPLE_MONTHS } from './sample-agency'
import {
  createSavedBoardServer,
  SAMPLE_DASHBOARD_ID,
  SAMPLE_SPEC_BODY,
  type SavedBoardServer,
} from './saved-board-server'

/** A saved board around a leadership board: its server, its colleague, and everything that it reads from its surroundings. */

const SLOW_MS = 3_000
const COLLEAGUE = 'Noor'
/**
 * The months run newest first and the carried month is at 0, so 1 is the newest month that the
 * sheet itself has.
 */
const FIRST_MONTH = SAMPLE_MONTHS[1] ?? ''
/**
 * Kept outside the component, so that the provider gets the same object on each render.
 */
const BOARD = { dashboardId: SAMPLE_DASHBOARD_ID, canEdit: true, selectedWeekStart: '2026-03-09' }

/** What becomes of the board's requests. */
const ANSWERS = [
  { value: 'answers', label: 'Answers' },
  { value: 'slow', label: 'Slow' },
  { value: 'lost', label: 'Answer is lost' },
  { value: 'unreadable', label: 'Unreadable' },
  { value: 'refused', label: 'Refused' },
] as const
type Answers = (typeof ANSWERS)[number]['value']

type FrameProps = {
  readonly cockpit?: boolean
  /** `payload` is what the board came with. */
  readonly children: (payload: unknown) => ReactNode
}

export function SavedBoardFrame({ cockpit = false, children }: FrameProps) {
  // Made once per mount, because the server holds the saved changes. A later change of `cockpit`
  // doesn't reach it; the caller has to remount the frame with another key.
  const [server] = useState(() => createSavedBoardServer({ now: Date.now, cockpit }))
  const [answers, setAnswers] = useState<Answers>('answers')
  const [payload, setPayload] = useState<unknown>(() => server.payloadOf(FIRST_MONTH))
  const [search, setSearch] = useState('')
  const readAgain = useCallback(() => setPayload(server.payloadOf(FIRST_MONTH)), [server])
  const edits = useBoardEdits(readAgain)
  // A new function for each mode. A request that is already under way keeps the mode it was sent
  // with.
  const send = useMemo(() => sendTo(server, answers), [server, answers])
  // Only the query is kept: '/dashboards?month=2026-02' becomes 'month=2026-02', and an address
  // without a question mark clears it.
  const navigate = useCallback((href: string) => setSearch(href.split('?')[1] ?? ''), [])

  return (
    <WorkspaceQueryProvider workspaceId="gallery">
      <WebLocationProvider pathname="/dashboards" search={search} navigate={navigate}>
        <BoardFetchProvider value={send}>
          <A2uiBoardProvider value={BOARD}>
            <A2uiLeadershipBoardEditsProvider value={edits}>
              <div className="flex flex-wrap items-center gap-3">
                <SegmentedChoice label="The server" options={ANSWERS} value={answers} onChange={setAnswers} />
                <Colleague server={server} />
                <Button variant="secondary" size="bar" onClick={readAgain}>
                  Read the board again
                </Button>
              </div>
              {children(payload)}
            </A2uiLeadershipBoardEditsProvider>
          </A2uiBoardProvider>
        </BoardFetchProvider>
      </WebLocationProvider>
    </WorkspaceQueryProvider>
  )
}

/** Reads the board again when the last save has settled, if one of them asked for it. */
function useBoardEdits(readAgain: () => void): LeadershipBoardEdits {
  // One mutable object for the life of the component. Counting holds must not render anything, and
  // all releases have to see the same count.
  const holds = useRef({ count: 0, owesRead: false }).current
  return useMemo(
    () => ({
      monthReads: { specBody: SAMPLE_SPEC_BODY, controls: null },
      // Each hold must be released exactly once, as every release lowers the count. With two saves
      // open, a first release that owes a read leaves the count at 1 and waits; the second brings
      // it to 0 and reads, even if it owes nothing itself. The debt is cleared before the read, so
      // the next round of saves starts without one.
      hold() {
        holds.count += 1
        return (owesRead) => {
          holds.count -= 1
          holds.owesRead ||= owesRead
          if (holds.count > 0 || !holds.owesRead) return
          holds.owesRead = false
          readAgain()
        }
      },
      readsSheetAgain: () => false,
    }),
    [holds, readAgain],
  )
}

/** Somebody else changes the first client, whom everybody sees. The board hears of it with its next read or save. */
function Colleague({ server }: { readonly server: SavedBoardServer }) {
  const [raise, setRaise] = useState(1)
  // Called at the click and not while rendering, so the target is whichever client stands first on
  // the server by then.
  const firstClient = (field: string): OverrideTarget => {
    const client = server.payloadOf(FIRST_MONTH).board.clients.rows[0]
    return { entity: 'client', key: client?.clientId ?? '', field }
  }
  return (
    <>
      <Button
        variant="secondary"
        size="bar"
        onClick={() => {
          // Each click saves another amount, 10,100 and then 10,200, so that no two changes in a
          // row are equal.
          setRaise(raise + 1)
          server.change(COLLEAGUE, FIRST_MONTH, { ...firstClient('retainerPerMonth'), value: 10_000 + raise * 100 })
        }}
      >
        {COLLEAGUE} changes the first retainer
      </Button>
      <Button
        variant="secondary"
        size="bar"
        onClick={() => server.reset(COLLEAGUE, FIRST_MONTH, firstClient('retainerPerMonth'))}
      >
        {COLLEAGUE} resets it
      </Button>
      <Button
        variant="secondary"
        size="bar"
        onClick={() => server.change(COLLEAGUE, FIRST_MONTH, { ...firstClient('removed'), value: true })}
      >
        {COLLEAGUE} removes the first client
      </Button>
    </>
  )
}

/**
 * The order of the steps decides what the server has seen. A refused request never reaches it, and
 * a slow one reaches it only after the wait, so aborting in between saves nothing. The body must
 * be JSON text.
 */
function sendTo(server: SavedBoardServer, answers: Answers): BoardFetch {
  return async (address, init) => {
    if (answers === 'slow') await wait(SLOW_MS, init?.signal)
    if (answers === 'refused') return Response.json({ error: 'forbidden' }, { status: 403 })
    const response = server.answer('Maren', address, JSON.parse(String(init?.body)))
    // Thrown after the server has answered: a save is stored although the board sees a network
    // failure. An unreadable answer likewise hides a save that was made.
    if (answers === 'lost') throw networkFailure()
    return answers === 'unreadable' ? new Response('<html>') : response
  }
}

/**
 * Rejects on abort and stops the timer, as a cancelled fetch would fail at once instead of after
 * the delay.
 */
function wait(ms: number, signal: AbortSignal | null | undefined): Promise<void> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(resolve, ms)
    signal?.addEventListener('abort', () => {
      clearTimeout(timer)
      reject(abortError())
    })
  })
}
