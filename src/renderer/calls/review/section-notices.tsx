/*
 * Shows what a reader should know about a section before relying on it: why it is empty, which
 * flags it carries and how many to-dos couldn't be matched. The facts arrive already worked out,
 * so the components here only choose what to draw.
 */
import type { ReactNode } from 'react'
import type { SectionStatus } from '../../../bridge/calls/call-record'
import { cx } from '../../shared/cx'
import { SECTION_STATUS_REASONS, todoReviewUnmatchedNote } from './review-copy'
import type { SectionNoticeFacts } from './review-kinds'

export function SectionNotices({ facts, label }: { readonly facts: SectionNoticeFacts; readonly label: string }) {
  const { absence, flagNotes, unattributedTodoCount } = facts
  // The note's text is its key, so the notes of one section must differ from each other.
  return (
    <div className="grid gap-2">
      {absence && <SectionStatusNotice label={label} status={absence} />}
      {flagNotes.map((note) => (
        <Hint key={note}>{note}</Hint>
      ))}
      {unattributedTodoCount > 0 && <Hint>{todoReviewUnmatchedNote(unattributedTodoCount)}</Hint>}
    </div>
  )
}

/** Why a section has nothing to show. */
export function SectionStatusNotice({
  label,
  status,
}: {
  readonly label: string
  readonly status: SectionStatus['status']
}) {
  // The full stop is added here, so the reason texts must come without one.
  return (
    <p className="rounded-control border border-border px-3 py-2 text-secondary">
      <strong className="font-medium text-primary">{label}</strong> {SECTION_STATUS_REASONS[status]}.
    </p>
  )
}

export function Hint({ children }: { readonly children: ReactNode }) {
  return <p className="type-caption text-muted">{children}</p>
}

/** A count beside a title. `attention`: some of what it counts waits for a decision. */
export function CountChip({ count, attention = false }: { readonly count: number; readonly attention?: boolean }) {
  // A zero is drawn like any other count; a caller that wants no chip has to leave it out.
  return (
    <span
      className={cx('type-caption tabular-nums', attention ? 'tone-amber rounded-full px-1.5 py-px' : 'text-muted')}
    >
      {count}
    </span>
  )
}
