/*
 * Lists handled decisions, each with its agent, title, outcome and age, and an Undo where the row
 * carries a filing. The rows, the empty message and the button for more are decided separately:
 * rows come from `data`, while paging state comes from `inbox`. An Undo that fails is contained
 * within its own row, so the rest of the history still shows.
 */
import { type ReactNode, useId } from 'react'
import { errorName } from '../../../bridge/error-name'
import type { InboxDecisionStatus, InboxRow } from '../../../bridge/inbox/inbox-list'
import { Button } from '../../shared/controls/button'
import { Pill } from '../../shared/controls/pill'
import type { Tone } from '../../shared/controls/tone-class'
import { ErrorBoundary } from '../../shared/layout/error-boundary'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { type InboxData, rowKey } from '../data/inbox-data'
import type { InboxHandle } from '../data/use-inbox'
import { INBOX_COPY } from '../inbox-copy'
import { VIEW_LABELS } from '../views/views-copy'
import { avatarOf, InboxAgentFace, RowFace } from './inbox-faces'
import { InboxEmpty, InboxLoadMore } from './list-states'
import { InboxRowDetail, ROW_CLASS, ROWS_CLASS, RowAge, RowTitle } from './row-parts'
import { inboxAgentName, inboxRowDetail, inboxRowTitle } from './row-text'

/**
 * Loaded through a dynamic import, which can fail at run time, so it has to be drawn inside
 * `UndoLoadFailed`.
 */
const WebFilingUndo = lazyComponent(
  async () => (await import('../../../web_parts/knowledge/filing/web-filing-undo')).WebFilingUndo,
)

/**
 * The record type demands an entry for each status, so a new one won't compile until it has a
 * pill. Two statuses share the Pending pill, since the history doesn't tell them apart.
 */
const STATUS_PILLS: Readonly<Record<InboxDecisionStatus, { readonly label: string; readonly tone: Tone }>> = {
  pending: { label: 'Pending', tone: 'amber' },
  needs_account_choice: { label: 'Pending', tone: 'amber' },
  approved: { label: 'Approved', tone: 'green' },
  applied: { label: 'Applied', tone: 'green' },
  rejected: { label: 'Rejected', tone: 'gray' },
  failed: { label: 'Failed', tone: 'red' },
  completed: { label: 'Completed', tone: 'gray' },
}

type Props = {
  readonly inbox: InboxHandle
  readonly data: InboxData
  /**
   * Holds back the empty message: after a failed refresh, having no rows doesn't show that there
   * is no history.
   */
  readonly refreshFailed: boolean
  readonly now: number
  readonly onViewOpen: () => void
}

/** The decisions that were handled, as a history. */
export function InboxCompletedView({ inbox, data, refreshFailed, now, onViewOpen }: Props) {
  // The button for more depends on the cursor alone, so it can appear even when there are no rows
  // yet.
  return (
    <>
      {data.rows.length > 0 && (
        <ul aria-label={VIEW_LABELS.completed} className={ROWS_CLASS}>
          {data.rows.map((row) => (
            <InboxCompletedRow key={rowKey(row)} row={row} avatar={avatarOf(data.avatars, row.avatarKey)} now={now} />
          ))}
        </ul>
      )}
      {data.rows.length === 0 && !refreshFailed && (
        <InboxEmpty title={INBOX_COPY.completedEmptyTitle} sentence={INBOX_COPY.completedEmpty}>
          <Button variant="secondary" size="bar" onClick={onViewOpen}>
            {INBOX_COPY.viewOpen}
          </Button>
        </InboxEmpty>
      )}
      {data.nextCursor !== null && (
        <InboxLoadMore busy={inbox.loadingMore} failed={inbox.loadMoreFailed} onLoadMore={inbox.loadMore} />
      )}
    </>
  )
}

function InboxCompletedRow({ row, avatar, now }: { row: InboxRow; avatar: string | null; now: number }) {
  // Each row needs its own id, as the list item takes its accessible name from its title.
  const titleId = useId()
  const agentName = inboxAgentName(row)
  // A row without a status gets the Completed pill.
  const { label, tone } = STATUS_PILLS[row.status ?? 'completed']
  return (
    <li aria-labelledby={titleId} className={ROW_CLASS}>
      <RowFace title={agentName}>
        <InboxAgentFace name={agentName} src={avatar} />
      </RowFace>
      <div className="grid min-w-0 flex-1 grid-cols-1">
        <RowTitle id={titleId} title={inboxRowTitle(row)} />
        <InboxRowDetail text={inboxRowDetail(row, false)} reason={null} />
      </div>
      {row.filing && (
        <UndoLoadFailed>
          <WebFilingUndo actionId={row.id} undone={row.filing.undone} />
        </UndoLoadFailed>
      )}
      <span className="flex w-20 shrink-0">
        <Pill tone={tone}>{label}</Pill>
      </span>
      <RowAge createdAt={row.createdAt} now={now} />
    </li>
  )
}

/** An Undo that can't be loaded or rendered is left out, and its row stays. */
function UndoLoadFailed({ children }: { readonly children: ReactNode }) {
  // Logs just the error's name under a fixed event, not its message or the row's contents. The
  // fallback draws nothing, so the pill and age simply follow the title.
  const log = (error: unknown) => console.error('inbox.filing_undo_failed', { error: errorName(error) })
  return (
    <ErrorBoundary fallback={() => null} onError={log}>
      {children}
    </ErrorBoundary>
  )
}
