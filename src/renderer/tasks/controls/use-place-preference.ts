import { useRef, useState } from 'react'
import { readPreference, writePreference } from '../../shared/page-preference'
import { readStoredObject } from '../screen/tasks-place'

const PLACES_MAX = 100
const PLACE_KEY_MAX = 400

export type PlacePreference<Value> = {
  /** Names the storage entry and the log events, as in "tasks.progress_mode_not_kept". */
  readonly name: string
  /** Checks one place's stored value. Null drops it. */
  readonly read: (stored: unknown) => Value | null
}

/** A choice that each place has for itself. One storage entry for each person holds the places changed last. */
export function usePlacePreference<Value>({ name, read }: PlacePreference<Value>, userId: string, place: string) {
  const storageKey = `vemra.tasks.${name}.v1.${userId}`
  const [byPlace, setByPlace] = useState(() => readPlaces(readPreference(storageKey, `tasks.${name}_unreadable`), read))
  const latest = useRef(byPlace)

  function change(next: (value: Value | undefined) => Value) {
    const before = latest.current.get(place)
    const value = next(before)
    if (value === before) return
    const others = [...latest.current].filter(([key]) => key !== place)
    latest.current = new Map([...others, [place, value] as const].slice(-PLACES_MAX))
    setByPlace(latest.current)
    writePreference(storageKey, JSON.stringify(Object.fromEntries(latest.current)), `tasks.${name}_not_kept`)
  }

  return [byPlace.get(place), change] as const
}

function readPlaces<Value>(text: string | null, read: PlacePreference<Value>['read']): ReadonlyMap<string, Value> {
  const entries = Object.entries(readStoredObject(text)).flatMap(([place, stored]) => {
    const value = place.length <= PLACE_KEY_MAX ? read(stored) : null
    return value === null ? [] : [[place, value] as const]
  })
  return new Map(entries.slice(-PLACES_MAX))
}
