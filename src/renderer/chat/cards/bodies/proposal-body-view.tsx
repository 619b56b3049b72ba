/*
 * Chooses a view by the kind of the proposal's body and draws what approving it would do. Each
 * view turns its fields into the shared rows, quotes, lists and notes, and puts a fallback text
 * where an important field is empty. The editing handle goes only to the task and import views,
 * which contain pickers; the others are read-only. The look of the card comes from context, not
 * from the props.
 */
import { memo } from 'react'
import type {
  DeckBody,
  EmailBody,
  ProposalBody,
  RecapBody,
  ScorecardBody,
  SlackBody,
  TaskBody,
} from '../../../../bridge/chat/proposal-body'
import { cx } from '../../../shared/cx'
import { SummaryMarkdown } from '../../../shared/markdown/summary-markdown'
import type { ProposalEditing } from '../proposals/proposal-editing'
import { useCardLook } from '../proposals/proposal-frame'
import { PROPOSAL_BODY_COPY as COPY } from './body-copy'
import { AssigneeChoice } from './body-pickers'
import { BodyHeading, BodyList, BodyNote, BodyQuote, BodyRows, INSET_CLASS } from './body-pieces'
import { ImportBodyView, PandaDocBodyView } from './import-body-views'

type Props = {
  readonly body: ProposalBody
  /** Null once the proposal no longer waits for a decision. */
  readonly editing: ProposalEditing | null
  /**
   * Names a deck that has no title of its own. The other kinds ignore it.
   */
  readonly fallbackTitle: string
}

/** What would happen. Each view gives a run of blocks, which the card spaces. */
export function ProposalBodyView({ body, editing, fallbackTitle }: Props) {
  // Narrows body to the type that each view expects. There is no default, so a new kind needs a
  // case here, or the function returns undefined for it.
  switch (body.kind) {
    case 'email':
      return <EmailBodyView body={body} />
    case 'recap':
      return <RecapBodyView body={body} />
    case 'slack':
      return <SlackBodyView body={body} />
    case 'task':
      return <TaskBodyView body={body} editing={editing} />
    case 'scorecard':
      return <ScorecardBodyView body={body} />
    case 'deck':
      return <DeckBodyView body={body} fallbackTitle={fallbackTitle} />
    case 'import':
      return <ImportBodyView body={body} editing={editing} />
    case 'pandadoc':
      return <PandaDocBodyView body={body} />
  }
}

/**
 * The text is quoted as plain text, with its line breaks. If it is empty a note says so, so that
 * nobody takes a blank space for a message.
 */
function EmailBodyView({ body: { to, cc, subject, text, why } }: { readonly body: EmailBody }) {
  return (
    <>
      <AddressRows to={to} cc={cc} subject={subject} />
      {text ? <BodyQuote label={COPY.emailText}>{text}</BodyQuote> : <BodyNote>{COPY.noEmailText}</BodyNote>}
      {why && <BodyNote>{COPY.whyNow(why)}</BodyNote>}
    </>
  )
}

// Typing in the edit form must not parse the markdown again.
const RecapBodyView = memo(function RecapBodyView({ body: { to, subject, markdown } }: { readonly body: RecapBody }) {
  // memo compares props by reference, so this holds only while the parent passes the same body
  // object. A rebuilt body with equal text would be parsed again.
  return (
    <>
      <AddressRows to={to} cc={[]} subject={subject} />
      {markdown ? (
        <BodyQuote label={COPY.emailText}>
          <SummaryMarkdown>{markdown}</SummaryMarkdown>
        </BodyQuote>
      ) : (
        <BodyNote>{COPY.noEmailText}</BodyNote>
      )}
    </>
  )
})

function AddressRows({ to, cc, subject }: Pick<EmailBody, 'to' | 'cc' | 'subject'>) {
  // The recipient and the subject must never vanish, so an empty one gets a text that says it is
  // missing. An empty cc list joins to an empty string instead, and BodyRows leaves that row out.
  const rows = [
    { label: COPY.to, value: to || COPY.noAddress },
    { label: COPY.cc, value: cc.join(', ') },
    { label: COPY.subject, value: subject || COPY.noSubject },
  ]
  return <BodyRows rows={rows} />
}

/**
 * A missing channel drops the line above the message, but the row below stays and shows a dash.
 * The reader can thus see that no destination is set.
 */
function SlackBodyView({ body: { channel, text } }: { readonly body: SlackBody }) {
  return (
    <>
      {channel && <p className="text-secondary">{COPY.messageTo(channel)}</p>}
      {text ? <BodyQuote label={COPY.messageText}>{text}</BodyQuote> : <BodyNote>{COPY.noMessage}</BodyNote>}
      <BodyRows rows={[{ label: COPY.channel, value: channel || '—' }]} />
    </>
  )
}

/**
 * The picker for an owner needs three things: a notice about the owner, a choice to offer and a
 * proposal that can still be edited. Once editing is null, the notice remains as plain
 * information.
 */
function TaskBodyView({ body, editing }: Pick<Props, 'editing'> & { readonly body: TaskBody }) {
  const { description, rows, ownerNotice, ownerChoice } = body
  const inPanel = useCardLook() === 'panel' // Nobody approves there what they can't read.
  // Outside the panel a long description is cut after three lines. In the panel it is shown whole,
  // with its line breaks.
  return (
    <>
      {description && (
        <p dir="auto" className={cx('text-secondary', inPanel ? 'whitespace-pre-wrap wrap-anywhere' : 'line-clamp-3')}>
          {description}
        </p>
      )}
      <BodyRows rows={rows} />
      {ownerNotice && (
        <p role="status" className={INSET_CLASS}>
          {ownerNotice}
        </p>
      )}
      {ownerNotice && ownerChoice && editing && <AssigneeChoice choice={ownerChoice} {...editing} />}
    </>
  )
}

/**
 * The footer tells what saving and discarding do, so it has to match the flags of the body.
 */
function ScorecardBodyView({ body: { name, summary, why, create, boardCreate } }: { readonly body: ScorecardBody }) {
  const rows = [
    { label: COPY.scorecard, value: name },
    { label: COPY.change, value: summary },
  ]
  // Used only when boardCreate is false. A body with both flags set gets the board footer, as that
  // one names the button to build a board.
  const saveFooter = create ? COPY.scorecardCreateFooter : COPY.scorecardChangeFooter
  return (
    <>
      <BodyRows rows={rows} />
      {why && <p className="whitespace-pre-wrap">{why}</p>}
      <BodyNote>{boardCreate ? COPY.boardFooter : saveFooter}</BodyNote>
    </>
  )
}

function DeckBodyView({ body, fallbackTitle }: Pick<Props, 'fallbackTitle'> & { readonly body: DeckBody }) {
  const { outline, why } = body
  // Rows without a value drop out in BodyRows. The slide count relies on that: an outline of two
  // entries gives "2", and an empty one gives null, so that no row claims 0 slides.
  const rows = [
    { label: COPY.deck, value: body.title || fallbackTitle },
    { label: COPY.template, value: body.template },
    { label: COPY.reportingWindow, value: body.reportingWindow },
    { label: COPY.slides, value: outline.length > 0 ? String(outline.length) : null },
  ]
  // The outline is tested here although BodyList copes with an empty list, because its heading
  // would be left standing alone.
  return (
    <>
      <BodyRows rows={rows} />
      {outline.length > 0 && (
        <BodyHeading heading={COPY.outline}>
          <BodyList label={COPY.outline} lines={outline} marker="number" />
        </BodyHeading>
      )}
      <BodyNote>{COPY.deckFooter}</BodyNote>
      {why && (
        <div className={INSET_CLASS}>
          <BodyNote>{COPY.rationale}</BodyNote>
          <p className="whitespace-pre-wrap">{why}</p>
        </div>
      )}
    </>
  )
}
