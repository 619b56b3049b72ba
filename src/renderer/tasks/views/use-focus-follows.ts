import { useLayoutEffect } from 'react'
import { restoreFocus } from '../../shared/focus/restore-focus'

/**
 * A task that moves to another column or day, or comes back after a refusal, gets a new element. If the old one held
 * the focus, the new one takes it: itself, or what matches `inner` in it.
 */
export function useFocusFollows(taskId: string, inner = '') {
  useLayoutEffect(() => {
    return () => {
      if (document.activeElement?.closest('[data-task-id]')?.getAttribute('data-task-id') !== taskId) return
      restoreFocus(() => document.querySelector<HTMLElement>(`[data-task-id=${JSON.stringify(taskId)}] ${inner}`))
    }
  }, [taskId, inner])
}
