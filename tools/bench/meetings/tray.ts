/*
 * Times the three tray functions on made-up meetings, without an app or a page. They all receive
 * the same fixed NOW, so the result does not depend on when the benchmark runs.
 */
import type { UpcomingMeeting } from '../../../src/bridge/meetings/upcoming-meeting'
import { trayMeetingPart, trayMeetingText, trayTickDelay } from '../../../src/main/tray/tray-meetings'
import { type Figure, median, timeOf } from '../figure'

/**
 * Months count from zero, so this is 10 June at 08:00 in the machine's time zone.
 */
const NOW = new Date(2026, 5, 10, 8).getTime()
const REPAINTS = 100

/** What the tray works out at each repaint, on two crowded days against two ordinary ones. */
export async function measure(): Promise<Figure[]> {
  await repaintMs(8) // Warms up the compiler and the time formats.
  const baseline = { name: 'with 8 meetings', value: await repaintMs(8) }
  return [{ name: `${REPAINTS} tray repaints with 60 meetings`, unit: 'ms', value: await repaintMs(60), baseline }]
}

async function repaintMs(count: number): Promise<number> {
  const meetings = Array.from({ length: count }, (_, index): UpcomingMeeting => {
    // Spreads the starts over 30 hours from NOW. Eight meetings start 3.75 hours apart; sixty
    // start every half hour and, at 30 minutes each, follow one another without a gap.
    const start = NOW + (index / count) * 30 * 3_600_000
    const [startsAt, endsAt] = [new Date(start).toISOString(), new Date(start + 1_800_000).toISOString()]
    return { id: `${index}`, title: `Meeting ${index}`, startsAt, endsAt, platform: 'meet', attendees: [] }
  })
  const repaint = () => [
    trayMeetingText(meetings, NOW),
    trayMeetingPart(meetings, NOW, 'en-US'),
    trayTickDelay(meetings, NOW),
  ]
  const times: number[] = []
  // Each of the nine times covers 100 repaints, and the median is not divided.
  for (let run = 0; run < 9; run++) times.push(await timeOf(() => Array.from({ length: REPAINTS }, repaint)))
  return median(times)
}
