import { type ReactNode, useEffect, useState } from 'react'
import type { ChatToolCard } from '../../../bridge/chat/chat-tool-card'
import { PROPOSAL_STATUSES, type ProposalAction } from '../../../bridge/chat/proposal-action'
import type { ImportPlan, ProposalBody } from '../../../bridge/chat/proposal-body'
import { Specimen } from '../../shared/gallery/specimen'
import { ASK_CARD_COPY } from './card-copy'
import { CardsContext, type ChatCards, NO_CHAT } from './chat-cards'
import { createProposal, type Proposal, type ProposalApi } from './proposals/create-proposal'
import { CardLookProvider } from './proposals/proposal-frame'
import { ProposalView } from './proposals/proposal-live'
import {
  askCard,
  OWNERLESS_TASK,
  proposalAction,
  RECAP_BODY,
  SEVERAL_CHOICES,
  slackAction,
  stagedCard,
} from './sample-cards'
import { ToolCard } from './tool-card'

/**
 * Too long for one line of a narrow card, so it shows where BreakableText lets an address break:
 * after the "@" and after the dots.
 */
const LONG_ADDRESS = 'stage.management.and.technical.planning@productions.harbour-hall.example.com'
const EMAIL: ProposalBody = {
  kind: 'email',
  to: LONG_ADDRESS,
  cc: ['idris@example.com'],
  subject: 'An evening in the hall',
  text: 'Dear Sunniva,\n\nCould we have three quiet hours?',
  why: 'The calendar closes on Friday.',
}
/**
 * Sets most optional parts at once, to show them together. The single oversized list brings out
 * the singular wording, and one error with two more gives a heading that counts 3. As delta is
 * true and changedTasks isn't null, the count of 12 appears beside the pill.
 */
const PLAN: ImportPlan = {
  destination: 'Vemra Space "Projects"',
  sourceScope: 'Site work',
  delta: true,
  changedTasks: 12,
  warning: 'An import can’t be undone.',
  counts: [
    { label: 'Tasks', value: '214' },
    { label: 'Comments', value: '~480' },
  ],
  docsPartial: true,
  oversizedLists: 1,
  sampleTasks: [{ title: 'Calibrate the loudspeaker before the evening rehearsal', status: 'done' }],
  errors: ['project: “Archive” is private'],
  moreErrors: 2,
  nothingToImport: false,
  statusField: { candidates: [{ gid: '1', name: 'Stage' }], selected: '1' },
}
/**
 * Ties an action type to a body. Nothing here checks that the two belong together, so a new sample
 * must pair them itself.
 */
const withBody = (actionType: string, body: ProposalBody) => proposalAction({ actionType, body })
/**
 * "as const" keeps approveWaitsOn a literal type. As a plain string it wouldn't fit a union of
 * literals.
 */
const RECAP = { ...withBody('send_client_recap_email', RECAP_BODY), approveWaitsOn: 'recap-recipient' } as const
const SLACK = slackAction('The oak samples arrive on Thursday.')

/**
 * The keys are the card titles and also the React keys, so each must be unique. Several entries
 * aim at a fallback: the deck without a title takes the card's, the import without a plan says
 * that it is being prepared, and the scorecard with both flags set shows the board footer.
 */
const BODIES: Record<string, ProposalAction> = {
  'Ask for an evening': withBody('send_email_message', EMAIL),
  'Recap of Monday’s call': RECAP,
  'Tell the team': SLACK,
  'Order the oak samples': OWNERLESS_TASK,
  'Score first calls': {
    ...withBody('call_scorecard_change', {
      kind: 'scorecard',
      name: 'First calls',
      summary: 'Three questions',
      why: null,
      create: true,
      boardCreate: true,
    }),
    approveBlocked: 'owner_or_admin',
  },
  'Slides for the board': withBody('create_slide_deck', {
    kind: 'deck',
    title: null,
    template: 'Plain',
    reportingWindow: '2026-03-01 to 2026-03-15 (partial)',
    outline: ['What we measured', 'The echo'],
    why: 'The board meets next week.',
  }),
  'Import the site work': withBody('propose_import_asana', { kind: 'import', title: 'Asana → Projects', plan: PLAN }),
  'Import, not ready': withBody('propose_import_monday', { kind: 'import', title: 'monday → Projects', plan: null }),
  'Import the contracts': withBody('propose_import_pandadoc', {
    kind: 'pandadoc',
    preview: {
      countLine: '1 signed contract found',
      titles: ['Studio lease'],
      withheld: false,
      datesLine: 'Dates read for 1 of 1 contracts now',
      clientDates: ['Studio lease: no client match'],
    },
  }),
  'A folder that you asked for': proposalAction({ actionType: 'create_folder', selfConfirm: true }),
}

/**
 * These are keyed by their JSON in Section, so no two may be equal. The question shown as rows
 * sets its own tool call id, which tells it apart from the one with the same choices.
 */
const CARDS: readonly ChatToolCard[] = [
  askCard({ dismissal: 'later' }),
  askCard({
    title: 'Which panel?',
    dismissal: 'skip',
    body: { kind: 'single_choice', options: ['Slatted oak', 'Wood wool'], allowOther: true },
  }),
  askCard({ title: 'Which areas?', body: SEVERAL_CHOICES }),
  askCard({
    toolCallId: 'rows',
    title: 'Which areas, as rows?',
    body: { ...SEVERAL_CHOICES, rows: true, allowAddYourOwn: false },
  }),
  askCard({
    title: 'What should it say?',
    justBuild: true,
    body: { kind: 'text', placeholder: 'A few lines', multiline: true },
  }),
  askCard({ answer: { text: 'Book it' } }),
  {
    type: 'link',
    label: 'Connect your calendar',
    href: 'https://example.com',
    description: 'Then I can see when the hall is free.',
  },
  { type: 'link', label: 'A link that can’t be opened', href: null, description: null },
  { type: 'proposal', state: 'pending', label: 'New Task', title: 'Order the oak samples' },
  {
    type: 'proposal',
    state: 'refused',
    label: 'Delete Folder',
    title: 'Delete “Harbour Hall”',
    error: 'It still has open tasks.',
  },
  {
    type: 'proposal',
    state: 'choose-folder',
    label: 'Generate slide deck',
    title: 'Slides',
    decks: {
      toolCallId: 'decks',
      question: 'Which folder holds your decks?',
      folders: [
        { id: 'a', label: 'Decks (March)', href: 'https://example.com' },
        { id: 'b', label: 'Decks (June)', href: null },
      ],
    },
  },
]

/**
 * Has a map of its own for kept input, so what is typed in the gallery doesn't land in the one
 * that NO_CHAT holds.
 */
const UNLOCKED: ChatCards = { ...NO_CHAT, lockReason: null, kept: new Map() }
/**
 * Gives the reason that a running answer would give, so the locked sample shows the real wording.
 */
const LOCKED: ChatCards = { ...NO_CHAT, lockReason: ASK_CARD_COPY.turnRunning }

export const TITLE = 'Agent cards'

/**
 * The inner CardsContext replaces the outer one for a single card, which is how a locked question
 * can stand among open ones. The panel look is set in the same way, around one sample.
 */
export function Section() {
  return (
    <CardsContext value={UNLOCKED}>
      <div className="grid gap-6">
        <Cards title="questions, links, and proposals that aren’t staged">
          {CARDS.map((card) => (
            <ToolCard key={JSON.stringify(card)} card={card} />
          ))}
          <CardsContext value={LOCKED}>
            <ToolCard card={askCard({ title: 'Locked while an answer runs', dismissal: 'skip' })} />
          </CardsContext>
        </Cards>
        <Cards title="bodies">
          {Object.entries(BODIES).map(([title, action]) => (
            <Sample key={title} title={title} read={action} />
          ))}
        </Cards>
        <Cards title="forms, and the look of the draft panel">
          <Sample
            title="Rejecting"
            read={proposalAction()}
            open={({ setForm }) => setForm({ kind: 'reject', reason: '' })}
          />
          <Sample
            title="Editing a recap"
            read={RECAP}
            open={({ setForm }) =>
              setForm({ kind: 'recap', subject: 'What we agreed', body: 'Thank you.', recipient: 'sunniva@' })
            }
          />
          <Sample title="Posting to Slack" read={SLACK} open={({ openSlackDraft }) => openSlackDraft()} />
          <CardLookProvider value="panel">
            <Sample title="In the panel" read={RECAP} />
          </CardLookProvider>
        </Cards>
        <Cards title="statuses, and reads that bring none">
          {[...PROPOSAL_STATUSES, 'unknown' as const].map((status) => (
            <Sample key={status} title={status} read={proposalAction({ status })} />
          ))}
          {(['loading', 'unavailable', 'not-found', 'unsupported'] as const).map((read) => (
            <Sample key={read} title={read} read={read} />
          ))}
        </Cards>
      </div>
    </CardsContext>
  )
}

/** As narrow as the log of a floating window. */
function Cards({ title, children }: { readonly title: string; readonly children: ReactNode }) {
  // The columns are 17.5rem wide and a card is held to the same width. A card never splits across
  // two columns.
  return (
    <Specimen title={title}>
      <div className="w-full columns-[17.5rem] gap-4 *:mb-4 *:max-w-70 *:break-inside-avoid">{children}</div>
    </Specimen>
  )
}

type SampleProps = {
  readonly title: string
  /**
   * Either the action that the read brings, or the name of an outcome that brings none.
   */
  readonly read: ProposalAction | 'loading' | 'unavailable' | 'not-found' | 'unsupported'
  /**
   * Runs after the first read, to put the proposal into a state that a person would reach by
   * clicking, such as an open form.
   */
  readonly open?: (proposal: Proposal) => void
}

/** Every decision and edit finds the platform unreachable. */
function Sample({ title, read, open }: SampleProps) {
  // The initializer runs once, so the proposal and an open form survive later renders. A changed
  // title or read wouldn't be taken up; the keys in Section give each sample its own component
  // instead.
  const [proposal] = useState(() => {
    const unreachable = async () => ({ status: 'unavailable', retryAfterMs: null }) as const
    const readAction: ProposalApi['readAction'] = async () => {
      // A promise that never settles keeps the card in its loading state for as long as it is
      // shown.
      if (read === 'loading') return new Promise<never>(() => {})
      if (read === 'unavailable') return unreachable()
      // The strings left at this point are "not-found" and "unsupported", which are statuses as
      // they stand. Anything else is an action and is wrapped as a successful read.
      return typeof read === 'string' ? { status: read } : { status: 'ok', action: read }
    }
    return createProposal(
      { readAction, approveAction: unreachable, rejectAction: unreachable, editAction: unreachable },
      'thread',
      title,
    )
  })
  // The read has to finish first, because a form belongs to a loaded action. void makes the effect
  // return undefined, since React would take a returned value for a cleanup function. open is a
  // dependency, so passing a new function reads and opens again.
  useEffect(() => void proposal.refresh().then(() => open?.(proposal)), [proposal, open])
  return <ProposalView card={stagedCard(title)} proposal={proposal} />
}
