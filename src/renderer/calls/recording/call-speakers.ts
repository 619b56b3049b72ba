import type { TranscriptRow } from '../../../bridge/calls/call-record'
import { searchKey } from '../../shared/search-text'

/** Two columns of three. */
const MAX_SPEAKER_TILES = 6

type SpeakerTile = { readonly name: string; readonly isLit: boolean }

/** The same person, however the meeting app and the transcript write their name. */
const speakerKey = (name: string | null | undefined) => searchKey(name ?? '').replace(/\s+/g, ' ')

/** Everybody in the call: first who took part, then whoever else was heard. */
export function callSpeakers(participants: readonly string[], rows: readonly TranscriptRow[]): string[] {
  const names = new Map<string, string>()
  // Deduplicated first: a long transcript would otherwise be normalised for every second of playback.
  for (const name of new Set([...participants, ...rows.map(({ speaker }) => speaker)])) {
    const key = speakerKey(name)
    if (name && key && !names.has(key)) names.set(key, name.trim())
  }
  return [...names.values()]
}

/** As many tiles as there is room for, the person speaking always among them. The others share the last one. */
export function speakerTiles(people: readonly string[], litSpeaker: string | null) {
  const litKey = speakerKey(litSpeaker)
  const isLit = (name: string) => litKey !== '' && speakerKey(name) === litKey
  const tile = (name: string): SpeakerTile => ({ name, isLit: isLit(name) })
  if (people.length <= MAX_SPEAKER_TILES) return { tiles: people.map(tile), others: [] }
  const room = MAX_SPEAKER_TILES - 1
  const litAt = people.findIndex(isLit)
  const shown = litAt < room ? people.slice(0, room) : [...people.slice(0, room - 1), people[litAt] ?? '']
  return { tiles: shown.map(tile), others: people.filter((name) => !shown.includes(name)) }
}
