/*
 * Reads a task's history from its first page and adds older pages on request. A counter in the
 * effect's dependencies sets off a new first read, and `nextBefore` is the cursor for the page
 * after the last one held. Both kinds of read drop an answer that comes too late, each in its own
 * way.
 */
import { useEffect, useState } from 'react'
import type { HistoryEntry } from '../../../../bridge/tasks/task-detail'
import { logged } from '../../edits/save-failure'

type ReadyHistory = {
  readonly status: 'ready'
  readonly entries: readonly HistoryEntry[]
  /**
   * Null when there is nothing older to read.
   */
  readonly nextBefore: string | null
  readonly earlier: 'idle' | 'loading' | 'failed'
}
type HistoryState = { readonly status: 'loading' | 'not-available' | 'failed' } | ReadyHistory

/** A task's changes, newest first, a page at a time. */
export function useHistory(taskId: string) {
  const [state, setState] = useState<HistoryState>({ status: 'loading' })
  const [reads, setReads] = useState(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: `reads` rises to read again.
  useEffect(() => {
    let isCurrent = true
    void vemra.tasks
      .history(taskId, null)
      .catch(logged('tasks.history_unread'))
      .then((answer) => {
        // The cleanup has run if the task changed, a reload began or the component went away, so
        // this answer is no longer wanted.
        if (!isCurrent) return
        if (answer.status === 'ok') setState({ ...answer, status: 'ready', earlier: 'idle' })
        else setState({ status: answer.status === 'not-available' ? 'not-available' : 'failed' })
      })
    return () => {
      isCurrent = false
    }
  }, [taskId, reads])

  return {
    state,
    /** From the first page. */
    reload() {
      setState({ status: 'loading' })
      setReads((count) => count + 1)
    },
    async readEarlier() {
      if (state.status !== 'ready' || state.nextBefore === null) return
      // This very object marks the request. The page is taken only if the state is still the same
      // reference when it arrives; a reload puts another object there.
      const waiting: ReadyHistory = { ...state, earlier: 'loading' }
      setState(waiting)
      const answer = await vemra.tasks.history(taskId, state.nextBefore).catch(logged('tasks.history_earlier_unread'))
      // A failed page keeps the entries and the cursor, so pressing again asks for the same page.
      const next: ReadyHistory =
        answer.status === 'ok'
          ? { ...state, entries: [...state.entries, ...answer.entries], nextBefore: answer.nextBefore, earlier: 'idle' }
          : { ...state, earlier: 'failed' }
      // If the history was read again meanwhile, this page no longer joins on to it.
      setState((now) => (now === waiting ? next : now))
    },
  }
}
