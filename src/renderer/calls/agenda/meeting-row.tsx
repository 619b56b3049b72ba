// A meeting as a row, and the pieces of it that the strip and the full day share.
import { meetingLength, startsIn } from '../../../bridge/meetings/meeting-times'
import { MEETING_APP_LABELS, type UpcomingMeeting } from '../../../bridge/meetings/upcoming-meeting'
import { Button } from '../../shared/controls/button'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { clock24 } from '../../shared/dates/local-labels'
import { PersonStack } from '../../shared/faces/guest-stacks'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { PlatformLogo } from '../../shared/icons/platform-logo'
import { AGENDA_COPY, meetingTitle } from './agenda-copy'
import type { JoinControl } from './use-join'

type OfMeeting = { readonly meeting: UpcomingMeeting }
type MeetingRowProps = OfMeeting & {
  readonly isNext?: boolean
  readonly now: number
  /** Given for a later day, where it replaces the time until the start. */
  readonly dayHeading?: string
  readonly join: JoinControl
}

/** On a tinted ground, muted text needs the darker ink. */
const NEXT_MEETING_CLASS = 'bg-subtle [--muted:var(--secondary)]'

export const clockTime = (at: string | number) => clock24(new Date(at))
export const timeRange = (start: string | number, end: string | number) => `${clockTime(start)} to ${clockTime(end)}`

export function MeetingRow({ meeting, isNext = false, now, dayHeading, join }: MeetingRowProps) {
  const { startsAt, endsAt, attendees } = meeting
  return (
    <li className={cx('flex items-center gap-3 px-4 py-1', isNext && NEXT_MEETING_CLASS)}>
      <div className="min-w-11 shrink-0 tabular-nums @sm/agenda:min-w-16">
        <time dateTime={startsAt} className="type-strong">
          {clockTime(startsAt)}
        </time>
        <p className="text-muted type-caption">{meetingLength(startsAt, endsAt)}</p>
      </div>
      <div className="min-w-0 flex-1">
        <p dir="auto" data-tip-cut className="truncate text-left type-strong">
          {meetingTitle(meeting)}
        </p>
        <p className="flex items-center gap-1.5 text-muted type-caption">
          <MeetingSource meeting={meeting} />
          <span className={cx('truncate', isNext && 'text-accent')}>{dayHeading ?? startsIn(startsAt, now)}</span>
        </p>
      </div>
      {/* In a narrow card they would leave no room for the title. */}
      <div className="contents @max-sm/agenda:hidden">
        <PersonStack guests={attendees} />
        <NotetakerMark meeting={meeting} />
      </div>
      <JoinButton {...{ meeting, join }} primary={isNext} />
    </li>
  )
}

export function MeetingSource({ meeting: { platform } }: OfMeeting) {
  const label = MEETING_APP_LABELS[platform]
  return (
    <span role="img" aria-label={label} data-tip={label} className="shrink-0">
      <PlatformLogo source={platform} className="size-3.5" />
    </span>
  )
}

/** The place of a choice that the platform doesn't offer yet. It is no tab stop, since it would be one in every row. */
export function NotetakerMark({ meeting }: OfMeeting) {
  return (
    <IconButton
      size="icon-small"
      tabIndex={-1}
      label={`${AGENDA_COPY.notetakerJoins}: ${meetingTitle(meeting)}`}
      disabledReason={AGENDA_COPY.notetakerUnavailable}
    >
      <CallsMockIcon name="note" className="size-4" />
    </IconButton>
  )
}

type JoinButtonProps = OfMeeting & {
  readonly join: JoinControl
  readonly primary: boolean
  /** `compact` is for the timeline, where a narrow block has room for the icon alone. */
  readonly shape?: keyof typeof JOIN_SIZES
}

const JOIN_SIZES = { default: 'bar', wide: 'default', compact: 'small' } as const

export function JoinButton({ meeting, join, primary, shape = 'default' }: JoinButtonProps) {
  const isJoining = join.busy && join.joining === meeting.id
  return (
    <Button
      variant={primary ? 'primary' : 'secondary'}
      size={JOIN_SIZES[shape]}
      aria-label={`${isJoining ? AGENDA_COPY.joining : AGENDA_COPY.join} ${meetingTitle(meeting)}`}
      aria-disabled={join.busy || undefined}
      busy={isJoining}
      onClick={() => join.onJoin(meeting)}
      className={cx(shape === 'default' && 'min-w-20')}
    >
      <CallsMockIcon name="video" className="size-4" />
      <span className={cx(shape === 'compact' && '@max-3xs/block:hidden')}>
        {shape === 'wide' ? AGENDA_COPY.joinCall : AGENDA_COPY.join}
      </span>
    </Button>
  )
}
