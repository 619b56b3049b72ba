import { useEffect, useEffectEvent, useRef } from 'react'
import type { CallsList } from './use-calls-list'

/** Rereads the list when it becomes visible again, and when another page has changed calls. */
export function useRereadsAfterCallPage(list: CallsList, isPaused: boolean, changes: number) {
  const seen = useRef({ paused: isPaused, callChanges: changes, changedOutOfSight: false })

  const follow = useEffectEvent((paused: boolean, callChanges: number) => {
    const before = seen.current
    const isChanged = before.callChanges !== callChanges
    const isBack = before.paused && !paused
    seen.current = { paused, callChanges, changedOutOfSight: paused && (isChanged || before.changedOutOfSight) }
    if (isChanged) list.changed()
    if (paused) list.forgetQuietReads()
    // A deleted call may stand on a later page, too.
    else if (isChanged || before.changedOutOfSight) list.refreshAfterChange()
    else if (isBack) void list.refresh()
  })
  useEffect(() => follow(isPaused, changes), [isPaused, changes])
}
