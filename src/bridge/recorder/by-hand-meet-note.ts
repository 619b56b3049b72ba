import type { ComputerSystem } from '../computer-system'

/** The browsers in which the recording engine notices a Google Meet call. */
const MEET_BROWSERS: Readonly<Record<ComputerSystem, readonly string[]>> = {
  mac: ['Chrome', 'Safari', 'Arc', 'Brave', 'Comet', 'Dia'],
  windows: ['Chrome', 'Edge'],
  other: [],
}

/** Shown before a recording by hand: what it lacks, and how to get a better one. */
export function byHandMeetNote(system: ComputerSystem): string {
  return `A call recorded by hand has no names of the people on it. For a Google Meet call, open it in ${meetBrowsers(system)} instead, and Vemra asks whether to record it.`
}

export function meetBrowsers(system: ComputerSystem): string {
  return listOf(MEET_BROWSERS[system], 'or') || 'a browser Vemra notices'
}

function listOf(items: readonly string[], conjunction: string): string {
  if (items.length <= 1) return items.join('')
  return `${items.slice(0, -1).join(', ')} ${conjunction} ${items.at(-1)}`
}
