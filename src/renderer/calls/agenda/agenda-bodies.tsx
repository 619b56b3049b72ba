// What the agenda's card holds under its header, apart from the full day.
import type { ReactNode } from 'react'
import { startsIn } from '../../../bridge/meetings/meeting-times'
import type { UpcomingMeeting } from '../../../bridge/meetings/upcoming-meeting'
import { Button } from '../../shared/controls/button'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { AGENDA_COPY, agendaFooterText, meetingTitle } from './agenda-copy'
import { clockTime, JoinButton, MeetingRow, MeetingSource, NotetakerMark } from './meeting-row'
import { meetingKey } from './select-agenda'
import type { JoinControl } from './use-join'

export type AgendaBodyProps = { readonly now: number; readonly join: JoinControl; readonly status: ReactNode }

const LINE_CLASS = 'flex min-h-8 flex-wrap items-center gap-x-2 border-border border-t px-4'

type AgendaListBodyProps = AgendaBodyProps & {
  readonly shown: readonly UpcomingMeeting[]
  /** How many more are left today. */
  readonly more: number
  readonly recordedCount: number | null
  readonly onFullDay: () => void
}

export function AgendaListBody({ shown, more, recordedCount, onFullDay, now, join, status }: AgendaListBodyProps) {
  const footerText = agendaFooterText(recordedCount, more)
  return (
    <>
      {shown.length === 0 ? (
        <p className="border-border border-t px-4 py-3 text-secondary">{AGENDA_COPY.none}</p>
      ) : (
        <ol aria-label={AGENDA_COPY.nextLabel} className="divide-y divide-divider border-border border-t">
          {shown.map((meeting, index) => (
            <MeetingRow key={meetingKey(meeting)} isNext={index === 0} {...{ meeting, now, join }} />
          ))}
        </ol>
      )}
      <div className={`${LINE_CLASS} justify-end py-1`}>
        <div className="flex-1 whitespace-nowrap">{footerText && <DoneNote>{footerText}</DoneNote>}</div>
        {status}
        <Button variant="link" onClick={onFullDay}>
          <span className="type-caption">{AGENDA_COPY.fullDayLink}</span>
        </Button>
      </div>
    </>
  )
}

export function DoneNote({ children }: { readonly children: string }) {
  return (
    <p className="flex items-center gap-1.5 text-muted type-caption">
      <CallsMockIcon name="check" className="size-3.5 text-success" />
      {children}
    </p>
  )
}

export function AgendaStrip(props: AgendaBodyProps & { readonly left: readonly UpcomingMeeting[] }) {
  const { left, now, join, status } = props
  const [meeting, ...others] = left
  if (!meeting) return <div className={`${LINE_CLASS} justify-end empty:hidden`}>{status}</div>
  return (
    <div className={`${LINE_CLASS} justify-end py-2`}>
      <p className="flex min-w-0 flex-1 basis-72 items-center gap-2 whitespace-nowrap text-muted type-caption">
        {AGENDA_COPY.next}
        <time dateTime={meeting.startsAt} className="text-primary tabular-nums type-strong">
          {clockTime(meeting.startsAt)}
        </time>
        <span dir="auto" data-tip-cut className="truncate text-primary type-body">
          {meetingTitle(meeting)}
        </span>
        <MeetingSource meeting={meeting} />
        <span className="text-accent">{startsIn(meeting.startsAt, now)}</span>
        {others.length > 0 && <span>{AGENDA_COPY.moreToday(others.length)}</span>}
      </p>
      <div className="@max-2xl/agenda:sr-only">{status}</div>
      <NotetakerMark meeting={meeting} />
      <JoinButton primary {...{ meeting, join }} />
    </div>
  )
}

export function AgendaMessage({ status, children }: { readonly status: ReactNode; readonly children: string }) {
  return (
    <div className={`${LINE_CLASS} py-3`}>
      <p className="flex-1 basis-64 text-secondary">{children}</p>
      {status}
    </div>
  )
}

export function AgendaSkeleton({ status }: { readonly status: ReactNode }) {
  return (
    <>
      <SkeletonStatus>{AGENDA_COPY.checking}</SkeletonStatus>
      <div aria-hidden="true" className="border-border border-t">
        {['first', 'second'].map((row) => (
          <div key={row} className="flex h-11.5 items-center gap-3 px-4">
            <Bone className="mr-6 h-3.5 w-10" />
            <div className="grid flex-1 gap-2">
              <Bone className="h-3 w-1/2" />
              <Bone className="h-2.5 w-1/5" />
            </div>
            <Bone radius="full" className="size-5.5" />
            <Bone className="h-8 w-20" />
          </div>
        ))}
      </div>
      <div className={`${LINE_CLASS} justify-end`}>{status}</div>
    </>
  )
}
