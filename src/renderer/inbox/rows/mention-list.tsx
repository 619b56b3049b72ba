/*
 * Shows notices as rows with a link and, for mentions, a button that marks them read. The list
 * remembers which row was pressed and passes the notice on to `actions`, while the row only
 * displays the state it is given. Once the notices arrive without the pressed one, a layout effect
 * uses the remembered place to move the focus.
 */
import { useId, useLayoutEffect, useRef } from 'react'
import type { InboxNotice } from '../../../bridge/inbox/inbox-list'
import { Button } from '../../shared/controls/button'
import { OpenInVemra } from '../../shared/controls/open-in-vemra'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { rowKey } from '../data/inbox-data'
import { type InboxAction, inboxActionMessage } from '../data/inbox-outcomes'
import type { InboxActions } from '../data/use-inbox-actions'
import { INBOX_COPY } from '../inbox-copy'
import { VIEW_LABELS } from '../views/views-copy'
import { InboxNoticeTile } from './inbox-faces'
import { InboxActionOutcome, ROW_CLASS, ROWS_CLASS, RowAge, RowTitle } from './row-parts'
import { inboxNoticeTitle } from './row-text'

type Props = { readonly notices: readonly InboxNotice[]; readonly actions: InboxActions; readonly now: number }

/** When a read mention leaves, the focus goes to the row that takes its place. After the last one, the page sees to it. */
export function MentionList({ notices, actions, now }: Props) {
  const listRef = useRef<HTMLUListElement>(null)
  const pressed = useRef<{ readonly id: string; readonly index: number } | null>(null)

  // A press is kept while its mention is still listed, and cleared once it has left, so that later
  // changes to the list don't move the focus again.
  useLayoutEffect(() => {
    const last = pressed.current
    if (!last || notices.some(({ id }) => id === last.id)) return
    pressed.current = null
    // The index dates from before the removal, so the row that moved up now has it. With three
    // rows and a press on the last, min(2, 1) picks the new last row. With none left the index is
    // -1, which matches no child, and nothing is focused.
    const row = listRef.current?.children[Math.min(last.index, notices.length - 1)]
    if (keyboardStillIn()) row?.querySelector<HTMLElement>('a[href], button:not([aria-disabled])')?.focus()
  }, [notices])

  return (
    <ul ref={listRef} aria-label={VIEW_LABELS.mentions} className={ROWS_CLASS}>
      {notices.map((notice, index) => (
        <InboxNoticeRow
          key={rowKey(notice)}
          notice={notice}
          now={now}
          action={actions.noticeAction(notice)}
          onMarkRead={() => {
            // Recorded before the call, so the press is known by the time the list changes.
            pressed.current = { id: notice.id, index }
            actions.markRead(notice)
          }}
        />
      ))}
    </ul>
  )
}

type RowProps = {
  readonly notice: InboxNotice
  readonly now: number
  readonly action: InboxAction | null
  readonly onMarkRead: () => void
}

function InboxNoticeRow({ notice, now, action, onMarkRead }: RowProps) {
  const titleId = useId()
  // Other kinds have no read button, so they need no outcome line either.
  const isMention = notice.kind === 'mention'
  return (
    <li aria-labelledby={titleId} className={ROW_CLASS}>
      <InboxNoticeTile kind={notice.kind} />
      <div className="grid min-w-0 flex-1 grid-cols-1 py-1.5">
        <RowTitle
          id={titleId}
          title={inboxNoticeTitle(notice)}
          className="line-clamp-2 whitespace-normal! font-medium"
        />
        {isMention && <InboxActionOutcome message={inboxActionMessage(action)} />}
      </div>
      <div className="flex shrink-0 gap-1.5">
        <OpenInVemra href={notice.webLink} describedBy={titleId} />
        {isMention && (
          <Button
            variant="secondary"
            size="small"
            aria-describedby={titleId}
            busy={action?.status === 'busy'}
            onClick={onMarkRead}
          >
            {INBOX_COPY.markRead}
          </Button>
        )}
      </div>
      <RowAge createdAt={notice.createdAt} now={now} />
    </li>
  )
}
