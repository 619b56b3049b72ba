import { useWindowReturn } from '../shared/reads/use-window-return'

const NOT_CONNECTED: ReadonlySet<string> = new Set(['calendar-not-connected', 'calendar-reconnect'])

/** A calendar is connected in the browser. Its reminders start as soon as the person comes back, in whatever area. */
export function useCalendarConnected() {
  async function readIfAwaited() {
    const { status } = await vemra.meetings.getState()
    if (NOT_CONNECTED.has(status)) await vemra.meetings.refresh()
  }
  useWindowReturn(() => void readIfAwaited().catch((error) => console.error('meetings.refresh_failed', error)))
}
