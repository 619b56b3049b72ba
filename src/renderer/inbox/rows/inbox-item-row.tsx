/*
 * Renders one pending inbox item with its title, detail and outcome, and with approve and reject
 * buttons where it can be decided in the row. The row keeps no decision state of its own: a press
 * goes up through onDecide, and `action` and `answer` come in as props that choose between
 * buttons, a decided label and a message. When such a change removes the control that had the
 * focus, the focus moves to what took its place.
 */
import { memo, useId, useLayoutEffect, useRef } from 'react'
import type { InboxAvatars, InboxRow } from '../../../bridge/inbox/inbox-list'
import { Button } from '../../shared/controls/button'
import { isFirstClick } from '../../shared/controls/is-first-click'
import { cx } from '../../shared/cx'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { CallIcon } from '../../shared/icons/call-icon'
import type { InboxAnswerView } from '../answers/answer-entries'
import { rowKey } from '../data/inbox-data'
import { type InboxAction, inboxActionMessage, type Verb } from '../data/inbox-outcomes'
import { INBOX_COPY } from '../inbox-copy'
import { AssigneeFace, avatarOf, InboxAgentFace, RowFace, whoOf } from './inbox-faces'
import { InboxActionOutcome, InboxKindChip, InboxRowDetail, ROW_CLASS, RowAge, RowTitle } from './row-parts'
import {
  canDecideHere,
  inboxAgentName,
  inboxDecideLabel,
  inboxNotHere,
  inboxRowDetail,
  inboxRowTitle,
} from './row-text'

type Props = {
  readonly row: InboxRow
  readonly avatars: InboxAvatars
  readonly personName: string
  readonly now: number
  readonly action: InboxAction | null
  readonly answer: InboxAnswerView | null
  /** Its panel is open. */
  readonly current: boolean
  /**
   * Takes the row as an argument, so one function can serve the whole list. The memo compares
   * props by identity, and a new function on each parent render would defeat it.
   */
  readonly onDecide: (row: InboxRow, verb: Verb) => void
  readonly onOpen: (row: InboxRow) => void
}

/** One pending item. An action on one row renders no other. */
export const InboxItemRow = memo(function InboxItemRow(props: Props) {
  const { row, avatars, personName, now, action, answer, current, onDecide, onOpen } = props
  const titleId = useId()
  const title = inboxRowTitle(row)
  const agentName = inboxAgentName(row)
  const isClosed = action?.status === 'closed'
  const decides = canDecideHere(row) && !isClosed
  const isDim = action?.status === 'decided' || answer?.dim
  // A closed item loses its buttons and also the reason for having none, which leaves the
  // explaining to the outcome message.
  const reason = isClosed ? null : inboxNotHere(row)
  // With a reason but no subject the detail is null, and the agent's name is then missing from the
  // visible text. The hidden paragraph below gives it to screen readers in that case.
  const detail = inboxRowDetail(row, reason !== null)
  // Closing wins over the answer's number, so an item that closes after answer 3 goes from 3 to
  // 'closed' and counts as a new outcome.
  const outcomeRef = useOutcomeFocus(isClosed ? 'closed' : (answer?.seq ?? 0))
  const open = () => onOpen(row)

  return (
    <li aria-labelledby={titleId} aria-current={current || undefined} className={cx(ROW_CLASS, 'flex-wrap')}>
      <RowFace title={agentName} onOpen={open}>
        <span className={cx('flex', isDim && 'opacity-50')}>
          <InboxAgentFace name={agentName} src={avatarOf(avatars, row.avatarKey)} />
        </span>
      </RowFace>
      <div className="grid min-w-40 flex-1 grid-cols-1">
        <div className="flex items-center gap-2">
          <RowTitle
            id={titleId}
            title={title}
            opener={{ mark: `item:${rowKey(row)}`, current, onOpen: open }}
            className={isDim ? 'text-muted' : 'font-medium'}
          />
          {/* Its buttons say what it is, so a narrow page gives the chip's room to the title. */}
          <span className={cx('flex shrink-0', decides && '@max-2xl:sr-only')}>
            <InboxKindChip kind={row.kind} />
          </span>
        </div>
        {detail === null && <p className="sr-only">{`${INBOX_COPY.from} ${agentName}`}</p>}
        <InboxRowDetail text={detail} reason={reason} />
        <InboxActionOutcome ref={outcomeRef} message={answer ? answer.message : inboxActionMessage(action)} />
      </div>
      {row.urgent && <span className="shrink-0 text-destructive type-caption">{INBOX_COPY.urgent}</span>}
      {decides && <InboxDecideControls title={title} action={action} onDecide={(verb) => onDecide(row, verb)} />}
      <AssigneeFace who={whoOf(row.assignee, avatars, personName)} onOpen={open} />
      <RowAge createdAt={row.createdAt} now={now} />
    </li>
  )
})

/** A new outcome takes the focus if the control that caused it has gone. 0 stands for no outcome. */
function useOutcomeFocus(outcome: number | 'closed') {
  const ref = useRef<HTMLParagraphElement>(null)
  // Starts at the first value, so a row that mounts with an outcome already there leaves the focus
  // alone.
  const seen = useRef(outcome)
  // Runs when the new text is in the DOM but not yet painted. A step from 0 to 1 or from 1 to 2
  // may move the focus; from 2 back to 0 is only recorded, so a later 2 counts as new again.
  useLayoutEffect(() => {
    if (outcome !== seen.current && outcome !== 0 && keyboardStillIn()) ref.current?.focus()
    seen.current = outcome
  }, [outcome])
  return ref
}

type DecideProps = {
  readonly title: string
  readonly action: InboxAction | null
  readonly onDecide: (verb: Verb) => void
}

function InboxDecideControls({ title, action, onDecide }: DecideProps) {
  // The label replaces both buttons, including the one that was pressed. React runs its ref
  // callback on mount, and because takeFallenFocus keeps its identity, later renders don't run it
  // again and pull the focus back.
  if (action?.status === 'decided') {
    return (
      <span
        ref={takeFallenFocus}
        tabIndex={-1}
        className="flex shrink-0 items-center gap-1 rounded-tick text-success type-strong"
      >
        <Check />
        {action.verb === 'approve' ? INBOX_COPY.approved : INBOX_COPY.rejected}
      </span>
    )
  }
  return (
    <div className="relative z-1 flex shrink-0 gap-1.5">
      <DecideButton verb="reject" size="small" {...{ title, action, onDecide }} />
      <DecideButton verb="approve" size="small" {...{ title, action, onDecide }} />
    </div>
  )
}

/** In a row at the size "small", in the panel at "form". */
export function DecideButton({
  verb,
  size,
  title,
  action,
  onDecide,
}: DecideProps & { verb: Verb; size: 'small' | 'form' }) {
  // Either verb under way blocks both buttons. An aria-disabled button can still be focused and
  // clicked, so onClick has to check isBusy itself.
  const isBusy = action?.status === 'busy'
  return (
    <Button
      variant={verb === 'approve' ? 'primary' : 'secondary'}
      size={size}
      aria-label={inboxDecideLabel(verb, title)}
      // Only the pressed one spins.
      busy={isBusy && action.verb === verb}
      aria-disabled={isBusy || undefined}
      // A changed message may have come in its place, which a double click would send unread.
      onClick={(event) => !isBusy && isFirstClick(event) && onDecide(verb)}
    >
      {verb === 'approve' && size === 'form' && <Check />}
      {INBOX_COPY[verb]}
    </Button>
  )
}

export function Check() {
  return <CallIcon name="check" className="size-3.5" />
}

function takeFallenFocus(mark: HTMLElement | null) {
  if (keyboardStillIn()) mark?.focus()
}
