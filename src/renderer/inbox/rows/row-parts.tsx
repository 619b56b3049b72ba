import type { Ref } from 'react'
import type { InboxItemKind } from '../../../bridge/inbox/inbox-list'
import { Pill } from '../../shared/controls/pill'
import { cx } from '../../shared/cx'
import type { OutcomeMessage } from '../data/inbox-outcomes'
import { INBOX_KIND_LABELS, type NotHere } from '../inbox-copy'
import { shortAge } from './row-text'

/** Marks the button that opens a row, with the row's `OpenedEntry` as its value. */
export const OPEN_ATTRIBUTE = 'data-inbox-open'

/** A list of rows. It reaches into the page's margin, so that the rows' content lines up with the title. */
export const ROWS_CLASS = '-mx-2 grid grid-cols-1'
/** Rows out of view aren't painted, or a long list would slow every keystroke in the panel. */
export const ROW_CLASS =
  'list-row relative flex min-h-10 items-center gap-3 rounded-control px-2 py-1.5 [contain-intrinsic-block-size:auto_2.5rem] [content-visibility:auto] not-last:before:absolute not-last:before:inset-x-2 not-last:before:bottom-0 not-last:before:h-px not-last:before:bg-divider'

type RowTitleProps = {
  readonly id: string
  readonly title: string
  /** Makes it a button that covers the whole row. Controls of the row then need `relative z-1`. */
  readonly opener?: { readonly mark: string; readonly current: boolean; readonly onOpen: () => void }
  readonly className?: string
}

export function RowTitle({ id, title, opener, className }: RowTitleProps) {
  const text = { id, dir: 'auto', 'data-tip-cut': true }
  if (!opener) {
    return (
      <span {...text} className={cx('truncate text-left', className)}>
        {title}
      </span>
    )
  }
  // The button covers the row, and the text lies above it, so that it can be selected.
  return (
    <>
      <button
        type="button"
        aria-labelledby={id}
        {...{ [OPEN_ATTRIBUTE]: opener.mark }}
        aria-expanded={opener.current}
        onClick={opener.onOpen}
        className="absolute inset-0 rounded-control outline-hidden focus-visible:outline-2 focus-visible:outline-accent focus-visible:-outline-offset-2 focus-visible:outline-solid"
      />
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the keyboard has the button. */}
      <span
        {...text}
        data-row-open=""
        onClick={() => getSelection()?.isCollapsed !== false && opener.onOpen()}
        className={cx('relative z-1 w-fit max-w-full cursor-pointer select-text truncate text-left', className)}
      >
        {title}
      </span>
    </>
  )
}

export function InboxKindChip({ kind }: { readonly kind: InboxItemKind }) {
  return (
    <span className="flex shrink-0">
      <Pill tone="gray">{INBOX_KIND_LABELS[kind]}</Pill>
    </span>
  )
}

export function InboxRowDetail({ text, reason }: { readonly text: string | null; readonly reason: NotHere | null }) {
  if (text === null && reason === null) return null
  return (
    <p className="flex gap-1 whitespace-nowrap font-normal! text-muted type-caption">
      {text !== null && (
        <span dir="auto" data-tip-cut className="truncate">
          {text}
        </span>
      )}
      {reason && (
        <span data-tip={reason.full} className="max-w-3/5 shrink-0 truncate">
          {text !== null && <span aria-hidden>· </span>}
          {reason.short}
          {reason.full !== reason.short && <span className="sr-only">. {reason.full}</span>}
        </span>
      )}
    </p>
  )
}

type OutcomeProps = { readonly message: OutcomeMessage | null; readonly ref?: Ref<HTMLParagraphElement> }

/** What became of the person's action. Beside an open panel it wraps, so that the panel covers none of it. */
export function InboxActionOutcome({ message, ref }: OutcomeProps) {
  return (
    <p
      ref={ref}
      role="status"
      tabIndex={-1}
      className={cx(
        'w-fit rounded-tick type-caption wrap-anywhere empty:sr-only in-data-panel-open:max-w-[max(7.5rem,100cqw-31rem)]',
        message?.failed ? 'text-destructive' : 'text-muted',
      )}
    >
      {message?.text}
    </p>
  )
}

export function RowAge({ createdAt, now }: { readonly createdAt: string; readonly now: number }) {
  const age = shortAge(createdAt, now)
  return (
    <span className="min-w-11 shrink-0 whitespace-nowrap text-right text-muted tabular-nums type-caption">
      {age !== null && <time dateTime={createdAt}>{age}</time>}
    </span>
  )
}
