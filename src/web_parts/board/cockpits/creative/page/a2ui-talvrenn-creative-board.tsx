/*
 * Decides how a creative board is shown and wires it to the page component. The data is parsed
 * first; printing and an unreadable payload end in a notice. With a dashboard id, month reads, a
 * query cache and a source, the saved board runs: the address gives the choice, the choice goes to
 * the view hook, and the payload that comes back supplies the weeks against which the address is
 * read. If one of the four is lacking, the given payload is drawn as it is, with the list in local
 * state and the view and makers locked.
 */
import { useMemo, useState } from 'react'
import { useOptionalAppQueryCache } from '../../../../runtime/query/use-app-query'
import { A2uiPrintUnsupported } from '../../../charts/card/card-notes'
import { useA2uiBoard } from '../../../contract/board-context'
import { useA2uiPrint } from '../../../contract/board-print'
import { useA2uiLeadershipBoardEdits } from '../../../leadership/board-edits-context'
import { TALVRENN_BOARD_COPY, TALVRENN_BOARD_EMPTY } from '../copy'
import { parseTalvrennCreativeBoardPayload, readyClientOf, type TalvrennBoardPayload } from '../records'
import { type BoardAddress, useLocalTalvrennBoardList, useTalvrennBoardAddress, weeksOf } from './board-address'
import type { BoardChoice } from './board-filling'
import { NothingYet } from './board-sections'
import type { BoardReads } from './read-choice'
import { TalvrennBoardPage } from './talvrenn-board-page'
import { useTalvrennBoardView } from './use-talvrenn-board-view'

type A2uiTalvrennCreativeBoardProps = {
  readonly title: string
  readonly data: unknown
  /** The key of the board's entry, with which it is read again. */
  readonly source: string | null
}

/** A brand's advertisements week by week, as a whole page. */
export function A2uiTalvrennCreativeBoard({ title, data, source }: A2uiTalvrennCreativeBoardProps) {
  const payload = useMemo(() => parseTalvrennCreativeBoardPayload(data), [data])
  const { dashboardId } = useA2uiBoard()
  const reads = useA2uiLeadershipBoardEdits()?.monthReads
  // Checked for presence alone; the saved board's view hook fetches the cache itself. Without one,
  // the given board is drawn.
  const cache = useOptionalAppQueryCache()
  // The hooks of this component all run before the first return, the one in this condition
  // included, because React needs the same hooks in the same order on every render.
  if (useA2uiPrint()?.isOnPaper) return <A2uiPrintUnsupported title={title} />
  if (!payload) {
    return (
      <section aria-label={title}>
        <NothingYet title={TALVRENN_BOARD_EMPTY.unreadableTitle} description={TALVRENN_BOARD_EMPTY.unreadable} />
      </section>
    )
  }
  if (!dashboardId || !reads || !cache || source === null) return <GivenTalvrennBoard payload={payload} />
  return <SavedTalvrennBoard served={payload} dashboardId={dashboardId} reads={reads} source={source} />
}

/** Keeps what is chosen in the address, and reads what the page didn't come with. */
function SavedTalvrennBoard({ served, ...reads }: BoardReads & { readonly served: TalvrennBoardPayload }) {
  // Holds the last payload with a ready client. A payload without one, as the internal view may
  // bring, would give no weeks, and a week in the address would then count as unknown and read as
  // the latest.
  const [weeksPayload, setWeeksPayload] = useState(served)
  const { weeks, latest, makerKnown } = weeksOf(weeksPayload)
  const address = useTalvrennBoardAddress({ audiences: served.audiences, weeks, latestWeek: latest, makerKnown })
  const choice = choiceOf(address)
  const { payload, retry, ...state } = useTalvrennBoardView({ ...reads, served, choice })
  // Sets state while rendering, which React answers by rendering this component again at once. The
  // inequality ends that: once stored, the payload equals the state.
  if (payload !== weeksPayload && readyClientOf(payload)) setWeeksPayload(payload)
  return (
    <TalvrennBoardPage
      payload={payload}
      choices={{
        view: address.view,
        list: address.list,
        makers: address.makers,
        onView: address.chooseView,
        onList: address.chooseList,
        onWeek: address.chooseWeek,
        onMakers: address.chooseMakers,
        lockedReason: null,
      }}
      {...state}
      onRetry={retry}
    />
  )
}

/** The internal view is the same for every week and maker, so it is read once. */
function choiceOf({ view, week, makers }: BoardAddress): BoardChoice {
  // With week and makers fixed, the key part is `creative:internal:latest:overall` whatever else
  // the address holds, so a week or maker left there causes no second read.
  return view === 'internal' ? { audience: view, week: null, makers: 'overall' } : { audience: view, week, makers }
}

/** Shows what it was given. Nothing else can be read. */
function GivenTalvrennBoard({ payload }: { readonly payload: TalvrennBoardPayload }) {
  const { list, onList } = useLocalTalvrennBoardList()
  // A payload without a board has no audience or makers of its own, so the header shows the first
  // permitted audience, or 'client' if the list is empty.
  const isBoard = payload.state === 'board'
  return (
    <TalvrennBoardPage
      payload={payload}
      choices={{
        view: isBoard ? payload.audience : (payload.audiences[0] ?? 'client'),
        list,
        makers: isBoard ? payload.makers : 'overall',
        onView: chooseNothing,
        onList,
        onWeek: null,
        onMakers: chooseNothing,
        lockedReason: TALVRENN_BOARD_COPY.unsavedReason,
      }}
      busy={false}
      failed={false}
      onRetry={null}
    />
  )
}

function chooseNothing() {}
