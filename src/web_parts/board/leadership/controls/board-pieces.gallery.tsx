/*
 * Shows the read-only controls and the sheet-link forms of whole-page boards in a gallery, without
 * a real server. The viewer picks an answer in `SheetLinks`, and `EditableBoard` looks it up in
 * `SERVERS` and provides that function as the board's fetch. Changing the answer remounts the
 * editable boards, so each answer starts from fresh forms. A separate button simulates another
 * read of the board.
 */
import { type ReactNode, useMemo, useState } from 'react'
import { Button } from '../../../../renderer/shared/controls/button'
import { Specimen } from '../../../../renderer/shared/gallery/specimen'
import { WebPartRoot } from '../../../kit/web-part-root'
import { WorkspaceQueryProvider } from '../../../runtime/query/workspace-query-provider'
import { SegmentedChoice } from '../../blocks/segmented-choice'
import { A2uiBoardProvider, type BoardRefusal } from '../../contract/board-context'
import { type BoardFetch, BoardFetchProvider } from '../../contract/board-fetch'
import { DailyReportSheetSetting } from '../sheet-link/daily-report-sheet-setting'
import { SheetLinkForm } from '../sheet-link/sheet-link-form'
import { CockpitPanel, CockpitTable } from './cockpit-panel'
import { DisabledButton, DisabledCoButton, DisabledInput, DisabledRemove, DisabledSelect } from './read-only-controls'

export const TITLE = 'Pieces of whole-page boards'

const TIP = 'People who may edit this board change it in Vemra on the web.'

/** What the server does with the link of a sheet. */
const ANSWERS = [
  { value: 'accept', label: 'Accepts' },
  { value: 'late', label: 'Is slow' },
  { value: 'explain', label: 'Refuses, and says why' },
  { value: 'lose', label: 'Never answers' },
  { value: 'forbid', label: 'Forbids it' },
  { value: 'gone', label: 'Has no such board' },
] as const
/**
 * Derived from the options, so a new option doesn't compile until `SERVERS` has an entry for it.
 */
type Answer = (typeof ANSWERS)[number]['value']

export function Section() {
  return (
    <WebPartRoot className="grid gap-8">
      <ReadOnlyControls />
      <SheetLinks />
    </WebPartRoot>
  )
}

/**
 * Shows the controls on their own first, with and without keyboard focus, then inside table rows.
 * The rows need the `group/row` class, because the co-strategist and remove buttons appear when a
 * row with that group name is hovered.
 */
function ReadOnlyControls() {
  // The blank header stands over the column of remove buttons. Headers also serve as React keys in
  // the table, so they must differ from each other.
  const headers = ['Client', 'Mix', 'Retainer', 'Lead', '']
  return (
    <Specimen title="Controls that can’t be used, and say why">
      <DisabledInput value="12,000" label="Retainer" tip={TIP} />
      <DisabledInput value="12,000" label="Retainer, by keyboard" numeric focusable tip={TIP} />
      <DisabledSelect value="CRO + Retention" label="Mix" tip={TIP} />
      <DisabledSelect value="CRO + Retention" label="Mix, by keyboard" focusable tip={TIP} />
      <DisabledButton primary tip={TIP}>
        Add client
      </DisabledButton>
      <DisabledButton tip={TIP}>Restore</DisabledButton>
      <div className="w-full">
        <CockpitPanel title="Clients" region="gallery" aside={<DisabledButton tip={TIP}>Change</DisabledButton>}>
          <CockpitTable headers={headers} numericHeaders={new Set(['Retainer'])} minWidthClass="min-w-160">
            <tbody>
              {['Harbour Hall', 'Ostrava Conservatory'].map((name) => (
                <tr key={name} className="group/row border-divider border-t">
                  <td className="px-3 py-1">
                    <div className="flex">
                      <DisabledInput value={name} label="Client name" readFirst fill tip={TIP} />
                    </div>
                  </td>
                  <td className="px-3 py-1">
                    <DisabledSelect value="CRO" label={`Mix of ${name}`} readFirst tip={TIP} />
                  </td>
                  <td className="px-3 py-1 text-right">
                    <DisabledInput value="9,800" label={`Retainer of ${name}`} numeric readFirst focusable tip={TIP} />
                  </td>
                  <td className="px-3 py-1">
                    Noor Haddad <DisabledCoButton label={`Add a co-strategist to ${name}`} tip={TIP} />
                  </td>
                  <td className="px-3 py-1 text-right">
                    <DisabledRemove name={name} compact tip={TIP} />
                  </td>
                </tr>
              ))}
            </tbody>
          </CockpitTable>
        </CockpitPanel>
      </div>
    </Specimen>
  )
}

/**
 * Puts the same forms under one chosen answer. The last setting stands outside any
 * `EditableBoard`, so it gets neither an editable board nor a fetch from here, and it keeps its
 * state when the answer changes.
 */
function SheetLinks() {
  const [answer, setAnswer] = useState<Answer>('accept')
  const [reads, setReads] = useState(0)
  // Each press makes a new object, while other renders, such as a change of answer, keep the same
  // one. Built inline, it would look new on every render.
  const drawn = useMemo(() => ({ reads }), [reads])
  return (
    <Specimen title="The sheet of a board">
      <div className="grid w-full gap-6">
        <div className="flex flex-wrap items-center gap-3">
          <SegmentedChoice label="The server" options={ANSWERS} value={answer} onChange={setAnswer} />
          <Button variant="secondary" size="bar" onClick={() => setReads(reads + 1)}>
            Read the board
          </Button>
        </div>
        <div key={answer} className="grid gap-6">
          <EditableBoard answer={answer}>
            <SheetLinkForm variant="first" drawn={drawn} />
          </EditableBoard>
          <EditableBoard answer={answer}>
            <DailyReportSheetSetting sheetId={null} drawn={drawn} />
          </EditableBoard>
          <EditableBoard answer={answer}>
            <DailyReportSheetSetting sheetId="tidewell-daily-report" drawn={drawn} />
          </EditableBoard>
        </div>
        <DailyReportSheetSetting sheetId="tidewell-daily-report" drawn={drawn} />
      </div>
    </Specimen>
  )
}

/** A saved board that the viewer may change. */
function EditableBoard({ answer, children }: { readonly answer: Answer; readonly children: ReactNode }) {
  // Each board keeps its own refusal, so one form's refusal doesn't show on its neighbours. The
  // remount on a new answer clears it.
  const [refusal, setRefusal] = useState<BoardRefusal | null>(null)
  // Keeps the context value the same object until the refusal changes, which spares its readers
  // needless renders. `setRefusal` never changes identity, so it isn't a dependency.
  const board = useMemo(() => {
    return {
      dashboardId: 'gallery',
      canEdit: true,
      selectedWeekStart: '2026-03-02',
      refusal,
      reportRefusal: setRefusal,
    }
  }, [refusal])
  return (
    <WorkspaceQueryProvider workspaceId="gallery">
      <BoardFetchProvider value={SERVERS[answer]}>
        <A2uiBoardProvider value={board}>{children}</A2uiBoardProvider>
      </BoardFetchProvider>
    </WorkspaceQueryProvider>
  )
}

/**
 * Builds a fetch that ignores its request and always gives this status. The response is made anew
 * for each call, since a response's body can be read only once.
 */
const answerWith =
  (status: number, body = {}): BoardFetch =>
  async () =>
    Response.json(body, { status })

/**
 * A record over `Answer`, so the lookup in `EditableBoard` always finds a function.
 */
const SERVERS: Readonly<Record<Answer, BoardFetch>> = {
  accept: answerWith(200),
  // Succeeds with status 200 after three seconds, long enough to see the form while it waits.
  late: async () => {
    await new Promise((resolve) => setTimeout(resolve, 3000))
    return Response.json({})
  },
  explain: answerWith(422, { userMessage: 'This sheet has no Pod Economics tab.' }),
  // Rejects at once, as fetch does when the network fails, so the form meets an error and not a
  // status.
  lose: () => Promise.reject(new TypeError('Failed to fetch')),
  forbid: answerWith(403),
  gone: answerWith(404),
}
