// biome-ignore-all lint/a11y/useFocusableInteractive: the title's button takes the focus, not its row or the heads.
// biome-ignore-all lint/a11y/useSemanticElements: between a table and its rows stand the blocks that the list measures.
import { type ComponentProps, memo, type ReactNode } from 'react'
import { callDisplayTitle } from '../../../../bridge/calls/call-display-title'
import type { CallListItem } from '../../../../bridge/calls/call-list'
import { cx } from '../../../shared/cx'
import { formatCallDuration } from '../../../shared/dates/format-call-duration'
import { GuestInitials } from '../../../shared/faces/guest-stacks'
import { CallTagCell } from '../../tags/call-tag-cell'
import {
  CallCaptureSign,
  CallOutcomeText,
  CallRecorder,
  CallSourceIcon,
  CallWhen,
  hasRecorder,
  JustCapturedDot,
} from './call-signs'

const COLUMN_HEADS = {
  title: 'Call',
  people: 'With',
  recorder: 'Recorded by',
  when: 'When',
  outcome: 'Notes',
  tag: 'Tag',
  length: 'Length',
}
const COLUMNS =
  'grid grid-cols-[minmax(0,1fr)_5.5rem] items-center gap-x-3 px-2 @lg:grid-cols-[minmax(0,1fr)_5.25rem_7.5rem_3.25rem] @3xl:grid-cols-[minmax(0,1fr)_7.5rem_5.25rem_7.5rem_6.5rem_3.25rem]'
/** Columns hidden on a narrow page, and those hidden only at the largest text size. */
const WIDE_ONLY = 'hidden @3xl:flex'
const USUAL = 'hidden @lg:flex'

/** Shares its row with the group heading, which takes the first column. */
export function CallTableHead({ showRecorder }: { showRecorder: boolean }) {
  const head = (label: string, className?: string) => (
    <span role="columnheader" className={className}>
      {label}
    </span>
  )
  return (
    <div role="row" className={cx(COLUMNS, 'absolute inset-x-0 bottom-0 h-8 text-secondary type-label')}>
      <span role="columnheader">
        <span className="sr-only">{COLUMN_HEADS.title}</span>
      </span>
      {head(showRecorder ? COLUMN_HEADS.recorder : COLUMN_HEADS.people, WIDE_ONLY)}
      {head(COLUMN_HEADS.when)}
      {head(COLUMN_HEADS.outcome, USUAL)}
      {head(COLUMN_HEADS.tag, WIDE_ONLY)}
      {head(COLUMN_HEADS.length, cx(USUAL, 'justify-end'))}
    </div>
  )
}

type CallTableRowProps = ComponentProps<'div'> & {
  item: CallListItem
  showRecorder: boolean
  onOpen: (callId: string) => void
}

/** Memoised, like the cards. */
export const CallTableRow = memo(function CallTableRow({ item, showRecorder, onOpen, ...rest }: CallTableRowProps) {
  const { people, peopleTotal, durationMs } = item
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the title's button is the keyboard's way in, and its press arrives here.
    <div
      {...rest}
      role="row"
      data-call-id={item.id}
      onClick={() => onOpen(item.id)}
      className={cx(
        COLUMNS,
        'list-row min-h-10 border-divider border-b py-1.5 text-muted -outline-offset-2 type-caption hover:rounded-control has-focus-visible:rounded-control has-focus-visible:outline-2 has-focus-visible:outline-accent',
      )}
    >
      <Cell className="flex text-primary type-body">
        <CallSourceIcon source={item.meetingSource} className="size-4" />
        <button
          type="button"
          data-open-call
          dir="auto"
          data-tip-cut
          className="min-w-0 scroll-mt-26 scroll-mb-4 truncate text-start outline-hidden"
        >
          {callDisplayTitle(item)}
        </button>
        <JustCapturedDot item={item} />
      </Cell>
      <Cell className={WIDE_ONLY}>
        {showRecorder
          ? hasRecorder(item) && <CallRecorder item={item} />
          : people && <GuestInitials guests={people} total={peopleTotal} />}
      </Cell>
      <Cell>
        <CallWhen startedAtISO={item.startedAtISO} />
      </Cell>
      <Cell className={USUAL}>
        <CallCaptureSign item={item} />
        <CallOutcomeText item={item} />
      </Cell>
      <Cell className={WIDE_ONLY}>
        <CallTagCell item={item} />
      </Cell>
      <Cell className={cx(USUAL, 'justify-end tabular-nums')}>
        {durationMs !== null && formatCallDuration(durationMs)}
      </Cell>
    </div>
  )
})

function Cell({ className = 'flex', children }: { className?: string; children: ReactNode }) {
  return (
    <div role="cell" className={cx('min-w-0 items-center gap-2', className)}>
      {children}
    </div>
  )
}
