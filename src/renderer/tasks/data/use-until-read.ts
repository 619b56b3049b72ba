// Keeps a view steady between a move or a delete and the read that shows it. An entry counts while its request is on
// its way, and after the server has taken it until a read that started later is on screen. A refusal ends it at once.
import { useCallback, useMemo } from 'react'
import type { TaskPlacement } from '../edits/placed'
import { usePlaceState } from './use-place-state'
import type { TaskViewRead } from './use-task-view'

const NO_ENTRIES: readonly never[] = []

type Reads = Pick<TaskViewRead, 'shownRead' | 'startedReads'>
/** `afterRead` is the number of reads that had started when the server answered. */
type Entry<Value> = { readonly value: Value; readonly afterRead: number | null }

/** `hide` returns a function to call with the ids that the server took. */
export function useHiddenUntilRead(scope: string | null, reads: Reads) {
  const { values, add } = useUntilRead<readonly string[]>(scope, reads)
  return {
    ids: useMemo<ReadonlySet<string>>(() => new Set(values.flat()), [values]),
    hide(ids: readonly string[]) {
      const settle = add(ids)
      return (taken: readonly string[]) => settle(taken.length > 0 ? taken : null)
    },
  }
}

/** `place` returns a function to call with whether the server took the move. Placements come oldest first. */
export function usePlacedUntilRead(scope: string | null, reads: Reads) {
  const { values, add } = useUntilRead<TaskPlacement>(scope, reads)
  return {
    placements: values,
    place(placement: TaskPlacement) {
      const settle = add(placement)
      return (isTaken: boolean) => settle(isTaken ? placement : null)
    },
  }
}

function useUntilRead<Value>(scope: string | null, { shownRead, startedReads }: Reads) {
  const [entries, update] = usePlaceState<readonly Entry<Value>[]>(scope, NO_ENTRIES)
  const isLive = ({ afterRead }: Entry<Value>) => afterRead === null || shownRead <= afterRead
  if (!entries.every(isLive)) update((now) => now.filter(isLive))

  const add = useCallback(
    (value: Value) => {
      const entry: Entry<Value> = { value, afterRead: null }
      update((now) => [...now, entry])
      return (taken: Value | null) => {
        const settled = taken === null ? [] : [{ value: taken, afterRead: startedReads() }]
        update((now) => now.flatMap((other) => (other === entry ? settled : [other])))
      }
    },
    [update, startedReads],
  )
  return { values: useMemo(() => entries.map(({ value }) => value), [entries]), add }
}
