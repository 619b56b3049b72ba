import { useEffect, useEffectEvent } from 'react'
import { errorName } from '../../../bridge/error-name'
import { LIST_CHANGES_MAX } from '../../../bridge/tasks/task-search'
import { startVisibleInterval } from '../../shared/reads/start-visible-interval'

export const LIST_CHANGES_EVERY_MS = 10_000

type Marks = Readonly<Record<string, unknown>>

/**
 * Keeps a view current without reading it over and over: it polls the lists' change marks while the page is visible,
 * and calls `reread` when one has moved or the window gets the focus back. With `missedReread`, the last one failed, and
 * the next poll calls it again.
 */
export function useListChanges(listIds: readonly string[] | null, reread: () => void, missedReread = false) {
  const key = [...new Set(listIds)].sort().slice(0, LIST_CHANGES_MAX).join(',')
  const onChange = useEffectEvent(() => reread())
  const onPolled = useEffectEvent((hasMoved: boolean) => (hasMoved || missedReread) && reread())

  useEffect(() => {
    if (key === '') return
    const ids = key.split(',')
    let known: Marks | null = null
    let isPolling = true

    async function poll() {
      if (!isPolling) return
      try {
        const answer = await vemra.tasks.listChanges(ids)
        if (answer.status === 'not-available') isPolling = false
        if (answer.status !== 'ok' || !isPolling) return
        const hasMoved = known !== null && ids.some((id) => known?.[id] !== answer.marks[id])
        known = answer.marks
        onPolled(hasMoved)
      } catch (error) {
        console.warn('tasks.list_changes_unread', { error: errorName(error) })
      }
    }

    void poll()
    const stopInterval = startVisibleInterval(poll, LIST_CHANGES_EVERY_MS)
    window.addEventListener('focus', onChange)
    return () => {
      isPolling = false
      stopInterval()
      window.removeEventListener('focus', onChange)
    }
  }, [key])
}
