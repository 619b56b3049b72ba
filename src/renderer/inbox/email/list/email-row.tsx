/*
 * Draws one draft as a row of the list, which is a single button that hands the draft to `onOpen`.
 * Title, second line, chip and time are worked out from the draft on each render. While there is a
 * write to report for the draft, its state takes the place of the chip, and a finished write also
 * dims the row's avatar and title.
 */
import { Check, User } from 'lucide-react'
import { memo } from 'react'
import type { EmailDraft } from '../../../../bridge/inbox/email-drafts'
import { Pill } from '../../../shared/controls/pill'
import { cx } from '../../../shared/cx'
import { StripIcon } from '../../../shared/icons/strip-icon'
import { InboxAvatar } from '../../rows/inbox-faces'
import type { EmailWriteView } from '../data/email-outcomes'
import { EMAIL_ROW_ATTRIBUTE } from '../data/use-email-pane'
import { EMAIL_COPY, emailBusyWord, emailDoneWords, emailRowFailedWord } from '../email-copy'
import { emailChip, emailRowLines, emailWhen } from './email-row-text'

type Props = {
  readonly draft: EmailDraft
  /**
   * Milliseconds since the epoch, as `emailWhen` compares it with the draft's own time.
   */
  readonly now: number
  /**
   * Null when there is no write to report, and the row then falls back to the draft's chip, if it
   * has one.
   */
  readonly write: EmailWriteView | null
  readonly current: boolean
  readonly onOpen: (draft: EmailDraft) => void
}

/**
 * `memo` skips a row whose props are unchanged. That works as long as the list passes the same
 * `draft`, `write` and `onOpen` references from one render to the next. A new `now` renders the
 * row again, which is how "09:05" turns into "Yesterday" without a change to the draft.
 */
export const EmailRow = memo(function EmailRow({ draft, now, write, current, onOpen }: Props) {
  const { title, lineTwo, named } = emailRowLines(draft)
  const chip = emailChip(draft)
  const when = emailWhen(draft.createdAt, now)
  // Changes the look alone: the button stays enabled after the write.
  const isDone = write?.status === 'done'
  return (
    <li>
      <button
        type="button"
        {...{ [EMAIL_ROW_ATTRIBUTE]: draft.id }}
        aria-current={current || undefined}
        onClick={() => onOpen(draft)}
        className="list-row flex w-full items-center gap-3 rounded-control px-2 py-2.5 text-left -outline-offset-2 aria-busy:opacity-60"
      >
        <span className={cx('flex shrink-0', isDone && 'opacity-50')}>
          {named ? <InboxAvatar name={title} /> : <NoNameAvatar />}
        </span>
        <span className="grid min-w-0 flex-1 grid-cols-1">
          <span className="flex min-h-5.5 items-center gap-2">
            <span
              dir="auto"
              data-tip-cut
              className={cx('min-w-0 flex-1 truncate text-left type-strong', isDone && 'text-muted')}
            >
              {title}
            </span>
            <span className="flex shrink-0 items-center gap-2 type-caption">
              {write ? <RowWrite draft={draft} write={write} /> : chip && <Pill tone={chip.tone}>{chip.label}</Pill>}
              {when !== null && (
                <time dateTime={draft.createdAt} className="text-muted tabular-nums">
                  {when}
                </time>
              )}
            </span>
          </span>
          <span dir="auto" className="truncate text-left text-muted">
            {lineTwo}
          </span>
        </span>
      </button>
    </li>
  )
})

/**
 * Whatever isn't closed, failed or busy falls through to the green mark, so a further status needs
 * a line of its own above the last return. The words for busy, failed and done depend on the
 * write, since one row can report different kinds of it.
 */
function RowWrite({ draft, write }: { readonly draft: EmailDraft; readonly write: EmailWriteView }) {
  if (write.status === 'closed') return <span className="text-destructive">{EMAIL_COPY.rowClosed}</span>
  if (write.status === 'failed') return <span className="text-destructive">{emailRowFailedWord(write)}</span>
  if (write.status === 'busy') return <span className="text-muted">{emailBusyWord(write.kind, draft)}</span>
  return <EmailDone words={emailDoneWords(write.kind, draft)} />
}

/**
 * Takes its words ready-made and knows nothing of the write, so it can also be used outside a row.
 */
export function EmailDone({ words }: { readonly words: string }) {
  return (
    <Pill tone="green">
      <EmailCheck />
      {words}
    </Pill>
  )
}

function EmailCheck() {
  return <StripIcon icon={Check} size={14} />
}

/**
 * Stands in for `InboxAvatar`, which is built from a name. Without one, the row's title is a
 * subject or a preview, and that must not be taken for a person.
 */
function NoNameAvatar() {
  return (
    <span className="grid size-8 place-items-center rounded-full bg-selected text-secondary">
      <StripIcon icon={User} size={16} />
    </span>
  )
}
