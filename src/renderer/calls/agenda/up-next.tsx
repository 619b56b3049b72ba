/*
 * Renders the pane for what is left of today: the first meeting of `left` in full, with its join
 * button, and the others as a short list underneath. Data only flows down: `left`, `now` and the
 * join control come in as props, and the pane reads no clock of its own. It takes the order of
 * `left` on trust, so an unsorted list would put the wrong meeting on top.
 */
import { useId } from 'react'
import { startsIn } from '../../../bridge/meetings/meeting-times'
import type { UpcomingMeeting } from '../../../bridge/meetings/upcoming-meeting'
import { PersonStack } from '../../shared/faces/guest-stacks'
import { Switch } from '../../shared/fields/switch'
import { type AgendaBodyProps, DoneNote } from './agenda-bodies'
import { AGENDA_COPY, meetingTitle } from './agenda-copy'
import { clockTime, JoinButton, MeetingSource, timeRange } from './meeting-row'
import { meetingKey } from './select-agenda'

type UpNextProps = AgendaBodyProps & {
  /** The meetings left today, the next one first. */
  readonly left: readonly UpcomingMeeting[]
  /**
   * Null hides the note about recordings. Zero doesn't, because the test is against null.
   */
  readonly recordedCount: number | null
}

/** The pane beside the full day's timeline. */
export function UpNext({ left, recordedCount, now, join, status }: UpNextProps) {
  // An empty list leaves `meeting` undefined and `later` empty, so the fallback text shows without
  // a list or a recordings note. Of three meetings, one is shown in full and two are listed.
  const [meeting, ...later] = left
  return (
    <section
      aria-label={AGENDA_COPY.upNext}
      className="relative flex max-h-[calc(100vh-220px)] min-w-0 flex-col gap-3 overflow-y-auto border-border p-4 *:shrink-0 @max-lg/agenda:border-t @lg/agenda:border-l"
    >
      {meeting ? (
        <>
          <NextMeeting meeting={meeting} now={now} />
          <NotetakerRow />
          <JoinButton primary shape="wide" {...{ meeting, join }} />
        </>
      ) : (
        <p className="text-secondary">{AGENDA_COPY.none}</p>
      )}
      {later.length > 0 && <LaterToday meetings={later} />}
      <div className="mt-auto grid gap-1">
        <div className="-ml-1">{status}</div>
        {meeting && recordedCount !== null && <DoneNote>{AGENDA_COPY.recordedSoFar(recordedCount)}</DoneNote>}
      </div>
    </section>
  )
}

/**
 * `now` is passed down from the caller, so the countdown moves on when the caller renders again.
 */
function NextMeeting({ meeting, now }: { readonly meeting: UpcomingMeeting; readonly now: number }) {
  const { startsAt, endsAt, attendees } = meeting
  // A missing name becomes an empty array, which `flatMap` drops: Ann, null and Bo give two names.
  // Without any name the faces are left out as well, although the stack is given every attendee.
  const guestNames = attendees.flatMap(({ name }) => name ?? [])
  return (
    <div className="grid grid-cols-1 gap-1">
      <p className="text-secondary type-label">{AGENDA_COPY.upNext}</p>
      <h3 dir="auto" className="line-clamp-3 text-left type-heading wrap-anywhere">
        {meetingTitle(meeting)}
      </h3>
      <p className="flex flex-wrap items-center gap-x-1.5 text-muted tabular-nums type-caption">
        <MeetingSource meeting={meeting} />
        {timeRange(startsAt, endsAt)}
        <span className="text-accent">{startsIn(startsAt, now)}</span>
      </p>
      {guestNames.length > 0 && (
        <div className="flex items-center gap-2 pt-1">
          <PersonStack guests={attendees} />
          <p aria-hidden="true" data-tip-cut className="truncate text-muted type-caption">
            {guestNames.join(', ')}
          </p>
        </div>
      )}
    </div>
  )
}

/**
 * The switch is fixed at off, so its handler does nothing. The reason stands both in the row's tip
 * and in a hidden text that the switch refers to by id.
 */
function NotetakerRow() {
  const id = useId()
  return (
    <div data-tip={AGENDA_COPY.notetakerUnavailable} className="flex items-center justify-between gap-2 text-secondary">
      <label htmlFor={id}>{AGENDA_COPY.notetakerJoins}</label>
      <Switch id={id} disabled checked={false} onChange={() => {}} describedBy={`${id}-why`} />
      <span id={`${id}-why`} hidden>
        {AGENDA_COPY.notetakerUnavailable}
      </span>
    </div>
  )
}

/**
 * Rows are keyed by id and start together, since two instances of one event may fall on the same
 * day and would otherwise share a key.
 */
function LaterToday({ meetings }: { readonly meetings: readonly UpcomingMeeting[] }) {
  return (
    <div className="pt-2">
      <h3 className="pb-1 text-secondary type-label">{AGENDA_COPY.laterToday}</h3>
      <ol>
        {meetings.map((meeting) => (
          <li key={meetingKey(meeting)} className="flex items-baseline gap-2 py-0.5">
            <time dateTime={meeting.startsAt} className="text-muted tabular-nums type-caption">
              {clockTime(meeting.startsAt)}
            </time>
            <span dir="auto" data-tip-cut className="truncate">
              {meetingTitle(meeting)}
            </span>
          </li>
        ))}
      </ol>
    </div>
  )
}
