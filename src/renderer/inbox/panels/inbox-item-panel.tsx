/*
 * Shows one inbox item in the side panel: who asks, its details, its text, and what can be done
 * about it. A row that can be answered here gets the answer box, one that can be decided gets
 * Approve and Reject, and one with neither gets a link to open it elsewhere. The panel holds no
 * draft or decision itself; these live behind `answers` and `action`, and its buttons only call
 * back. The helpers below turn the row's details into labelled lines, and null from them brings in
 * the project and assignee.
 */
import { useEffect, useId, useRef, useState } from 'react'
import type { InboxDetails, InboxRow } from '../../../bridge/inbox/inbox-list'
import { localTimeZone } from '../../../bridge/time/local-time'
import { Button } from '../../shared/controls/button'
import { OpenInVemra } from '../../shared/controls/open-in-vemra'
import { cx } from '../../shared/cx'
import { callStartText } from '../../shared/dates/call-start-text'
import { formatCallDuration } from '../../shared/dates/format-call-duration'
import { useOwnPhoto } from '../../shared/faces/person-photo'
import { CallIcon } from '../../shared/icons/call-icon'
import { type InboxAnswers, useAnswerFor } from '../answers/use-inbox-answers'
import { type InboxAction, inboxActionMessage, type Verb } from '../data/inbox-outcomes'
import { INBOX_COPY, INBOX_TASK_COPY } from '../inbox-copy'
import { InboxAgentFace, PersonFace, type Who } from '../rows/inbox-faces'
import { DecideButton } from '../rows/inbox-item-row'
import { InboxKindChip } from '../rows/row-parts'
import { canDecideHere, inboxAgentName, inboxNotHere, inboxRowTitle, shortAge } from '../rows/row-text'
import { InboxAnswerPanel } from './inbox-answer-panel'
import { type MetaLine, MetaRows, PanelFrame, PersonLine } from './panel-frame'

const ITEM_PANEL_COPY = {
  to: 'To',
  sends: 'Sends',
  onApprove: 'On approve',
  subject: 'Subject',
  goesTo: 'Goes to',
  with: 'With',
  when: 'When',
  ago: (age: string) => `${age} ago`,
  handTo: 'Hand to',
  handToReason: "Handing this to someone else isn't available in the app yet.",
}

type Props = {
  readonly row: InboxRow
  readonly avatar: string | null
  readonly now: number
  readonly personName: string
  /**
   * When null, the assignee line shows a dash.
   */
  readonly who: Who | null
  readonly action: InboxAction | null
  readonly onDecide: (verb: Verb) => void
  readonly answers: InboxAnswers
  readonly onClose: () => void
}

/** One item in full. The outcome of what is done here shows on the item's row. */
export function InboxItemPanel({ row, avatar, now, personName, who, action, onDecide, answers, onClose }: Props) {
  const headingId = useId()
  // Passed as an initializer, so the zone is read once and the times stay in one zone for as long
  // as the panel is mounted.
  const [timeZone] = useState(localTimeZone)
  const handle = useAnswerFor(answers, row)
  // A closed answer counts as none from here on: no box, the heading may take the focus, and the
  // footer can offer the link.
  const answer = handle && !handle.view.closed ? handle : null
  const boxRef = useRef<HTMLTextAreaElement>(null)
  // Null without an answer box. The effect below depends on this id rather than on `answer`, so a
  // changed draft doesn't move the focus or the caret again.
  const askedId = answer && row.id

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each question that is shown.
  useEffect(() => {
    answer?.setOpen(true)
    const box = boxRef.current
    box?.focus({ preventScroll: true })
    // Puts the caret behind a kept draft, so typing continues it: with "Yes" in the box it lands
    // at 3.
    box?.setSelectionRange(box.value.length, box.value.length)
    // Closes the question this run opened. When the panel moves from one question to another, the
    // cleanup still holds the first one's handle, so the first closes before the second opens.
    return () => answer?.setOpen(false)
  }, [askedId])

  const title = inboxRowTitle(row)
  const agentName = inboxAgentName(row)
  // The buttons go once the action is closed or decided, even if the row itself still allows a
  // decision. The footer then falls back to the link.
  const decides = canDecideHere(row) && action?.status !== 'closed' && action?.status !== 'decided'
  const notHere = inboxNotHere(row)
  // The row shows it too, but a narrow window's panel covers the row.
  const outcome = inboxActionMessage(action)
  const { details, project } = row
  // The text to be sent wins over the summary. An empty one falls through to the summary, but one
  // of only spaces is chosen, trimmed to nothing, and no body is drawn.
  const body = ((details?.kind === 'decision' && details.send?.body) || row.summary)?.trim()
  // Only null brings in these two lines. The empty list of a question is kept as it is.
  const lines = itemDetailLines(details, timeZone) ?? [
    ...(project ? [{ label: INBOX_TASK_COPY.project, value: project.name }] : []),
    { label: INBOX_COPY.assignee, value: who && <PersonLine who={who} /> },
  ]

  const footer = (
    <>
      {decides && <DecideButton verb="approve" size="form" {...{ title, action, onDecide }} />}
      {decides && <DecideButton verb="reject" size="form" {...{ title, action, onDecide }} />}
      {!decides && !answer && <OpenInVemra href={row.webLink} describedBy={headingId} size="form" />}
      <HandTo personName={personName} />
    </>
  )
  // The heading leaves the focus to the answer box when there is one. While an answer is being
  // sent, a click outside doesn't close the panel.
  return (
    <PanelFrame
      {...{ headingId, title, footer }}
      focusHeading={!answer}
      tag={<InboxKindChip kind={row.kind} />}
      dismissible={!answer?.view.sending}
      onClose={onClose}
    >
      <div className="flex items-center gap-2">
        <InboxAgentFace name={agentName} src={avatar} />
        <span className="flex-1 truncate type-strong">{agentName}</span>
        <Age createdAt={row.createdAt} now={now} />
      </div>
      <MetaRows lines={lines} />
      {notHere && <p className="text-muted type-caption">{notHere.full}</p>}
      {body && (
        <p
          dir="auto"
          className="whitespace-pre-wrap rounded-card border border-border bg-subtle px-4 py-3 wrap-anywhere"
        >
          {body}
        </p>
      )}
      {outcome && (
        <p className={cx('wrap-anywhere', outcome.failed ? 'text-destructive' : 'text-secondary')}>{outcome.text}</p>
      )}
      {answer && (
        <InboxAnswerPanel
          ref={boxRef}
          id={`${headingId}-answer`}
          place="panel"
          view={answer.view}
          question={row.title ?? ''}
          agentName={agentName}
          titleId={headingId}
          options={details?.kind === 'question' ? details.options : []}
          onDraft={answer.setDraft}
          onSend={answer.send}
          onClose={onClose}
        />
      )}
    </PanelFrame>
  )
}

/** Null when the details say nothing, so that the panel shows the project and the assignee instead. */
function itemDetailLines(details: InboxDetails | null, timeZone: string): MetaLine[] | null {
  if (details === null) return null
  // Empty rather than null, so that a question gets neither detail lines nor the fallback ones.
  if (details.kind === 'question') return []
  // A missing or empty value drops its label too. The lines keep the order in which `detailValues`
  // writes its keys.
  const lines = Object.entries(detailValues(details, timeZone)).flatMap(([label, value]) =>
    value ? { label, value } : [],
  )
  return lines.length > 0 ? lines : null
}

/** By label. */
function detailValues(
  details: Exclude<InboxDetails, { kind: 'question' }>,
  timeZone: string,
): Record<string, string | null> {
  const copy = ITEM_PANEL_COPY
  if (details.kind === 'call') {
    const { participants, startedAt, durationMs } = details
    // Either part may be missing, and the separator appears only between two that are there. The
    // test against null lets a duration of 0 through to be formatted. With neither part the text
    // is empty, and the caller drops the line.
    const when = [
      startedAt && callStartText(startedAt, timeZone),
      durationMs !== null && formatCallDuration(durationMs),
    ]
    return { [copy.with]: participants.join(', '), [copy.when]: when.filter(Boolean).join(' · ') }
  }
  if (!details.send) return { [copy.goesTo]: details.where }
  const { to, when, subject } = details.send
  // Without a set time, the line says that it sends on approval.
  return { [copy.to]: to, [copy.sends]: when ? callStartText(when, timeZone) : copy.onApprove, [copy.subject]: subject }
}

function Age({ createdAt, now }: { readonly createdAt: string; readonly now: number }) {
  // Only a number followed by m, h or d gets the suffix: "5m" becomes "5m ago", while another text
  // is shown unchanged. Null draws nothing.
  const age = shortAge(createdAt, now)
  if (age === null) return null
  return (
    <time dateTime={createdAt} className="shrink-0 text-muted type-caption">
      {/^\d+[mhd]$/.test(age) ? ITEM_PANEL_COPY.ago(age) : age}
    </time>
  )
}

/**
 * The photo is the person's own, so `personName` has to be that same person's name.
 */
function HandTo({ personName }: { readonly personName: string }) {
  return (
    <Button variant="secondary" size="form" className="ms-auto" disabledReason={ITEM_PANEL_COPY.handToReason}>
      <PersonFace name={personName} src={useOwnPhoto()} />
      {ITEM_PANEL_COPY.handTo}
      <CallIcon name="chevronDown" className="size-3.5" />
    </Button>
  )
}
