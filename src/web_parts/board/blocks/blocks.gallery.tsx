import { type ReactNode, useMemo, useState } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { WebPartRoot } from '../../kit/web-part-root'
import { CardTitle } from '../charts/card/card-title'
import { ChatCard } from '../charts/card/chat-card'
import { A2uiBoardProvider } from '../contract/board-context'
import { type BoardFetch, BoardFetchProvider } from '../contract/board-fetch'
import { A2uiLivePartsProvider, ChatCardWidthProvider, type LiveActionCardProps } from '../contract/card-surroundings'
import type { A2uiComponentOf, A2uiSurface } from '../spec/catalogue/component-schema'
import type { A2uiVariantComponent, A2uiVariantOption } from '../spec/planning/draw-plan'
import { A2uiFormProvider } from './forms/a2ui-form-provider'
import { A2uiButton, A2uiChoicePicker, A2uiTextField } from './forms/form-controls'
import { A2uiAwaitingFill, type BlockFill, BlockFillProvider } from './nodes/block-fill'
import { A2uiAbsentEntry, A2uiUnboundNode } from './nodes/unbound-node'
import { A2uiNotesPanel } from './notes/notes-panel'
import { SegmentedChoice } from './segmented-choice'
import { A2uiVariantView } from './variants/a2ui-variant-view'
import { type A2uiVariantChoice, A2uiVariantChoiceProvider } from './variants/variant-choice'
import { A2uiVariantMenu } from './variants/variant-menu'

export const TITLE = 'Blocks of a board'

/** What the server does with what a board sends. */
const ANSWERS = [
  { value: 'accept', label: 'Accepts' },
  { value: 'refuse', label: 'Refuses' },
  { value: 'lose', label: 'Never answers' },
] as const
type Answer = (typeof ANSWERS)[number]['value']

export function Section() {
  // The three choices share this state, so a pick in one moves the others too, and the held-back
  // one shows the current answer without being able to change it.
  const [answer, setAnswer] = useState<Answer>('accept')
  return (
    <WebPartRoot className="grid gap-8">
      <Specimen title="The server">
        <SegmentedChoice label="The server" options={ANSWERS} value={answer} onChange={setAnswer} />
        <SegmentedChoice label="Joined" look="joined" options={ANSWERS} value={answer} onChange={setAnswer} />
        <SegmentedChoice
          label="Held back"
          options={ANSWERS}
          value={answer}
          onChange={setAnswer}
          disabledReason="Only to look at."
        />
      </Specimen>
      <ChatCardWidthProvider value>
        <BoardServer answer={answer}>
          <Notes />
          <Form />
        </BoardServer>
        <Drawings />
        <Filling />
      </ChatCardWidthProvider>
    </WebPartRoot>
  )
}

/** Keeps the notes as a server would. Reads always succeed. */
function BoardServer({ answer, children }: { readonly answer: Answer; readonly children: ReactNode }) {
  // The initializer runs once per mount, so the same map survives a change of answer. It starts
  // with a note for one week only.
  const [notes] = useState(() => new Map([['2026-03-02', 'The launch moved to May.']]))
  // The function keeps its identity until the answer changes, so consumers of the provider don't
  // get a new fetch on each render.
  const send = useMemo((): BoardFetch => {
    return async (address, init) => {
      // The base lets a relative address be parsed. Just the query is read from the result, so the
      // host has no effect.
      const week = new URL(address, 'https://board.example').searchParams.get('weekStart') ?? ''
      // A request without a method counts as a read and is handled before the answer is looked at.
      // A week without a note gives an empty body, not an error.
      if (!init?.method) return Response.json({ note: { body: notes.get(week) ?? '' } })
      // Inside an async function the throw becomes a rejected promise, as when the network fails.
      if (answer === 'lose') throw new Error('No answer')
      // A refusal still resolves, with status 409, so a caller has to look at the response and
      // can't rely on a catch.
      if (answer === 'refuse') return Response.json({ message: 'Noor has decided this already.' }, { status: 409 })
      return Response.json({})
    }
  }, [answer, notes])
  return <BoardFetchProvider value={send}>{children}</BoardFetchProvider>
}

/**
 * The first value is the key of the note that the server starts with. The second has no entry, so
 * it shows an empty note.
 */
const WEEKS = [
  { value: '2026-03-02', label: 'Mar 2' },
  { value: '2026-03-09', label: 'Mar 9' },
] as const

function Notes() {
  const [week, setWeek] = useState<string>(WEEKS[0].value)
  // Both boards share the id and the week and differ in canEdit alone. The third panel gets no
  // provider, which gives the case without a board.
  const board = { dashboardId: 'gallery', selectedWeekStart: week }
  return (
    <Specimen title="A note that is written, one that is read, one without a board">
      <SegmentedChoice label="Week" options={WEEKS} value={week} onChange={setWeek} />
      <div className="grid w-full grid-cols-3 gap-3">
        <A2uiBoardProvider value={{ ...board, canEdit: true }}>
          <A2uiNotesPanel id="written" title="Notes" />
        </A2uiBoardProvider>
        <A2uiBoardProvider value={{ ...board, canEdit: false }}>
          <A2uiNotesPanel id="read" title="Notes" />
        </A2uiBoardProvider>
        <A2uiNotesPanel id="alone" title="Notes" />
      </div>
    </Specimen>
  )
}

/**
 * The path points into the form part of the surface's data model, where 'who' starts as an empty
 * string. A new field needs both a path and an entry there.
 */
const WHO: A2uiComponentOf<'TextField'> = {
  ...{ id: 'who', component: 'TextField', label: 'Who helps out', placeholder: 'A name' },
  value: { path: '/form/who' },
}
const WHEN: A2uiComponentOf<'ChoicePicker'> = {
  ...{ id: 'when', component: 'ChoicePicker', label: 'When', value: { path: '/form/when' } },
  options: [
    { value: 'this', label: 'This week' },
    { value: 'next', label: 'Next week' },
  ],
}
const ASK: A2uiComponentOf<'Button'> = {
  ...{ id: 'ask', component: 'Button', label: 'Ask for help', actionId: 'ask', variant: 'primary' },
}
const FORM: A2uiSurface = {
  surfaceId: 'gallery',
  components: [WHO, WHEN, ASK],
  dataModel: { sources: {}, form: { who: '', when: '' } },
}

/** The first board can only be read. On the second, what a form asked for can be decided. */
const FORMS = [
  { board: 'read', title: 'A form', parts: null },
  { board: 'live', title: 'A form whose action is decided on the board', parts: { ActionCard: SentAction } },
]

function Form() {
  // Each board mounts its own form provider over the same surface. The fields get ids with the
  // board's name in front, such as 'read-who' and 'live-who', so that they stay distinct on one
  // page, while their value paths remain the same.
  return FORMS.map(({ board, title, parts }) => (
    <Specimen key={board} title={title}>
      <A2uiLivePartsProvider value={parts}>
        <div className="grid w-full grid-cols-3 gap-3">
          <A2uiFormProvider spec={FORM}>
            <A2uiTextField node={{ ...WHO, id: `${board}-who` }} />
            <A2uiChoicePicker node={{ ...WHEN, id: `${board}-when` }} />
            <A2uiButton node={ASK} />
          </A2uiFormProvider>
        </div>
      </A2uiLivePartsProvider>
    </Specimen>
  ))
}

function SentAction({ fallbackTitle }: LiveActionCardProps) {
  // Approval is local and goes one way: the button is replaced by text, and only a new mount
  // brings it back.
  const [isApproved, setApproved] = useState(false)
  return (
    <ChatCard>
      <div className="grid justify-items-start gap-2 p-4">
        <CardTitle>{fallbackTitle}</CardTitle>
        {isApproved ? 'Approved' : <Button onClick={() => setApproved(true)}>Approve</Button>}
      </div>
    </ChatCard>
  )
}

const PIE: A2uiComponentOf<'PieChart'> = {
  ...{ id: 'pie', component: 'PieChart', title: 'Rates by channel', metric: 'rate', groupBy: 'channel' },
  data: { path: '/sources/rates' },
}
/**
 * The rates add up to 41 + 63 = 104, which shows why they can't be slices of one whole. The keys
 * must match the metric and groupBy of the pie.
 */
const RATES = {
  rows: [
    { channel: 'Search', rate: 41 },
    { channel: 'Email', rate: 63 },
  ],
}

/**
 * Fills in a plain option. The overrides are spread last, so they win: the bar chart below ends up
 * recommended, with its other flags false and its notes null.
 */
function option(component: A2uiVariantComponent, more: Partial<A2uiVariantOption> = {}): A2uiVariantOption {
  return { component, recommended: false, current: false, rebinds: false, surfaceNote: null, oneWayNote: null, ...more }
}

const OPTIONS = [
  option('DataTable', { oneWayNote: 'The chart can’t be brought back from here.' }),
  option('BarChart', { recommended: true }),
]

function Drawings() {
  // Null means that nothing has been chosen, so the view asks. A pick in the view or in the menu
  // sets this same state, after which the view draws that component and discloses the reason.
  const [chosen, setChosen] = useState<A2uiVariantComponent | null>(null)
  const reason = 'A rate has no total, so it can’t be shown as parts of one.'
  const input = { title: PIE.title, source: 'demo.rates', params: undefined, data: RATES }
  const choice = {
    // The node's id is ignored because there is just one card here.
    choose: (_: string, component: A2uiVariantComponent) => setChosen(component),
    origins: {},
    persists: false,
  }
  // Before a choice the menu marks the bar chart as current. After one the mark moves to the
  // chosen component, so at most one option has it.
  const offer = {
    ...{ nodeId: 'pie', refusals: [], currentRefusal: null, dataEvaluated: true },
    options: OPTIONS.map((each) => ({ ...each, current: each.component === (chosen ?? 'BarChart') })),
  }
  return (
    <Specimen title="How to show a card: the question, the choice that was made, the menu">
      <div className="grid w-full grid-cols-3 gap-3">
        <A2uiVariantChoiceProvider value={choice}>
          <A2uiVariantView
            {...input}
            node={PIE}
            wide
            readOnly={false}
            decision={
              chosen
                ? {
                    kind: 'draw-disclosed',
                    component: chosen,
                    reason,
                    disclosure: `Shown as another chart — ${reason}`,
                  }
                : { kind: 'ask', reason, options: OPTIONS }
            }
          />
        </A2uiVariantChoiceProvider>
        <A2uiVariantMenu title={PIE.title} offer={offer} persists={false} wide onChoose={setChosen} />
      </div>
    </Specimen>
  )
}

/** The card was a bar chart before somebody chose another drawing. */
const SWITCHED: A2uiVariantChoice = {
  // Choosing does nothing here, so this card stays in its switched state.
  choose() {},
  origins: { pie: { component: 'BarChart', metric: 'rate', groupBy: 'channel' } },
  persists: true,
}
const FILLS: readonly BlockFill[] = ['filling', 'cut', 'done']

function Filling() {
  // The absent entries and the unbound node get the same card, so what differs between them comes
  // from their providers and the message.
  const place = { node: PIE, title: PIE.title, readOnly: false }
  return (
    <Specimen title="Cards whose data is on its way, was cut off, or isn’t there">
      <div className="grid w-full grid-cols-3 gap-3">
        {FILLS.map((fill) => (
          <BlockFillProvider key={fill} value={fill}>
            <A2uiAbsentEntry {...place} />
          </BlockFillProvider>
        ))}
        <BlockFillProvider value="cut">
          <A2uiAwaitingFill waiting title="Sales">
            Its content
          </A2uiAwaitingFill>
        </BlockFillProvider>
        <A2uiVariantChoiceProvider value={SWITCHED}>
          <A2uiUnboundNode {...place} message="The shop didn’t answer." />
        </A2uiVariantChoiceProvider>
      </div>
    </Specimen>
  )
}
