/*
 * Turns the words typed into a search state. Each change of space or words starts a new wait, and
 * the cleanup of the old effect cancels what came before it. The bridge's answer becomes either a
 * result with its words or a failure with a reason.
 */
import { useEffect, useState } from 'react'
import type { FoundTask } from '../../../bridge/tasks/task-search'
import { logged } from '../edits/save-failure'

export const SEARCH_WAIT_MS = 250

/**
 * A result carries the words it was found for, so that a caller can tell whether it still fits the
 * text.
 */
export type TaskSearch =
  | { readonly status: 'idle' | 'searching' }
  | { readonly status: 'ready'; readonly tasks: readonly FoundTask[]; readonly words: string }
  | { readonly status: 'failed'; readonly reason: 'notAvailable' | 'failed' }

/**
 * One shared object, so setting it again is no change of state.
 */
const IDLE: TaskSearch = { status: 'idle' }

/** Searches a space once the typing pauses. The last result stays until then. */
export function useTaskSearch(spaceId: string, words: string, failureEvent = 'tasks.search_failed'): TaskSearch {
  const [search, setSearch] = useState(IDLE)
  useEffect(() => {
    if (words === '') return setSearch(IDLE)
    let isCurrent = true
    const timer = setTimeout(async () => {
      setSearch({ status: 'searching' })
      const found = await searchTasks(spaceId, words, failureEvent)
      if (isCurrent) setSearch(found)
    }, SEARCH_WAIT_MS)
    // Clearing the timer stops a search that hasn't been sent. The flag drops the answer of one
    // that has.
    return () => {
      isCurrent = false
      clearTimeout(timer)
    }
  }, [spaceId, words, failureEvent])
  // Cleared words give the idle state in the same render, before the effect has run.
  return words === '' ? IDLE : search
}

async function searchTasks(spaceId: string, words: string, failureEvent: string): Promise<TaskSearch> {
  // A call that rejects must also yield an answer here, since its status is read next.
  const answer = await vemra.tasks.searchTasks(spaceId, words).catch(logged(failureEvent))
  if (answer.status === 'ok') return { status: 'ready', tasks: answer.tasks, words }
  return { status: 'failed', reason: answer.status === 'not-available' ? 'notAvailable' : 'failed' }
}
