/*
 * Shows the saved board against a sample server whose answers and starting page can be chosen. The
 * server from createBoardServer lives as long as the section; it counts requests through a
 * callback and hands out the page that the board begins with. The board's own choices go into an
 * address kept in state. Another start gives the address a new key, so everything below it is
 * mounted afresh.
 */
import { type ReactNode, useState } from 'react'
import { Specimen } from '../../../../renderer/shared/gallery/specimen'
import { WebLocationProvider } from '../../../../renderer/shared/web/web-location'
import { WebPartRoot } from '../../../kit/web-part-root'
import { WorkspaceQueryProvider } from '../../../runtime/query/workspace-query-provider'
import { SegmentedChoice } from '../../blocks/segmented-choice'
import { A2uiBoardProvider } from '../../contract/board-context'
import { BoardFetchProvider } from '../../contract/board-fetch'
import { A2uiLeadershipBoardEditsProvider } from '../../leadership/board-edits-context'
import { A2uiTalvrennCreativeBoard } from './page/a2ui-talvrenn-creative-board'
import { createBoardServer, SERVER_ANSWERS, STARTS } from './sample/board-server'

export const TITLE = 'A saved creative board'

const BOARD = { dashboardId: 'gallery', canEdit: false, selectedWeekStart: '2026-03-09' }
const EDITS = {
  monthReads: { specBody: '{}', controls: null },
  hold: () => () => {},
  readsSheetAgain: () => false,
}

/**
 * The wide type lets begin take any value from STARTS, and not just this one.
 */
const START: (typeof STARTS)[number]['value'] = 'complete'

/** Views, weeks and makers can be chosen, which the app's own dashboards don't allow. */
export function Section() {
  const [requests, setRequests] = useState(0)
  // Made in an initializer, because a new server on each render would forget the chosen answer.
  // The updater form keeps the count right when requests arrive close together.
  const [server] = useState(() => createBoardServer(() => setRequests((count) => count + 1)))
  const [answer, setAnswer] = useState(server.answer)
  const [page, setPage] = useState(() => ({ start: START, served: server.begin(START) }))
  function begin(start: typeof START) {
    setPage({ start, served: server.begin(start) })
    // The count belongs to one start, so that tests can expect exact numbers after choosing
    // another.
    setRequests(0)
  }
  return (
    <WebPartRoot className="grid gap-6">
      <Specimen title="The server">
        <SegmentedChoice
          label="The server"
          options={SERVER_ANSWERS}
          value={answer}
          onChange={(next) => {
            // The server object is changed in place, which React doesn't notice; the state beside
            // it redraws the control.
            server.answer = next
            setAnswer(next)
          }}
        />
        <SegmentedChoice label="The page came" options={STARTS} value={page.start} onChange={begin} />
        <p>Requests: {requests}</p>
      </Specimen>
      <Address key={page.start}>
        <WorkspaceQueryProvider workspaceId="gallery">
          <BoardFetchProvider value={server.fetch}>
            <A2uiBoardProvider value={BOARD}>
              <A2uiLeadershipBoardEditsProvider value={EDITS}>
                <A2uiTalvrennCreativeBoard title="Brand ads" data={page.served} source="ads" />
              </A2uiLeadershipBoardEditsProvider>
            </A2uiBoardProvider>
          </BoardFetchProvider>
        </WorkspaceQueryProvider>
      </Address>
    </WebPartRoot>
  )
}

/** An address bar, in which the choices stand. */
function Address({ children }: { readonly children: ReactNode }) {
  const [href, setHref] = useState('/dashboards/gallery')
  // Splitting drops the question mark, and without one the search is empty.
  const [pathname = '', search = ''] = href.split('?')
  return (
    <WebLocationProvider pathname={pathname} search={search} navigate={setHref}>
      <output className="text-muted type-caption">{href}</output>
      {children}
    </WebLocationProvider>
  )
}
