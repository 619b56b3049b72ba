import { useState } from 'react'
import type { UpcomingMeeting } from '../../../bridge/meetings/upcoming-meeting'
import { useAction } from '../../shared/reads/use-action'
import { AGENDA_COPY } from './agenda-copy'

export type JoinControl = {
  /** The id of the meeting that was last asked for. */
  readonly joining: string | null
  readonly busy: boolean
  readonly onJoin: (meeting: UpcomingMeeting) => void
}

/** Joins one meeting at a time. A failure shows only while its meeting is among the `listed` ones. */
export function useJoin(listed: readonly UpcomingMeeting[]) {
  const [joining, setJoining] = useState<string | null>(null)
  const { busy, error, run } = useAction(
    ({ id }: UpcomingMeeting) => {
      setJoining(id)
      return vemra.meetings.join(id)
    },
    { failed: AGENDA_COPY.joinFailed, logName: 'meetings.join_failed' },
  )
  const join: JoinControl = { joining, busy, onJoin: run }
  return { join, error: listed.some(({ id }) => id === joining) ? error : null }
}
