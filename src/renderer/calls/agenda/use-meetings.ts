import { useSyncExternalStore } from 'react'
import { subscribeClock } from '../../shared/dates/use-now'
import { meetingsArea } from '../../shared/reads/state-areas'
import { useRemoteState } from '../../shared/reads/use-remote-state'
import { useWindowReturn } from '../../shared/reads/use-window-return'
import { laterMeetings, meetingsLeftToday } from './select-agenda'

/** The calendar, and how many meetings are still to come. The clock re-renders the caller only when that count changes. */
export function useMeetings() {
  const meetings = useRemoteState(meetingsArea)
  useWindowReturn(() => void vemra.meetings.refresh()) // The calendar may just have been connected in the browser.
  const upcomingCount = useSyncExternalStore(subscribeClock, () => {
    if (meetings.status !== 'on') return null
    const now = Date.now()
    const later = laterMeetings(meetings.meetings, now).flatMap((day) => day.meetings)
    return meetingsLeftToday(meetings.meetings, now).length + later.length
  })
  return { meetings, upcomingCount }
}
