import { useLayoutEffect } from 'react'
import { restoreFocus } from './restore-focus'

/**
 * A task that moves to another column or day, or comes back after a refusal, gets a new element. If the old one held
 * the focus, the new one takes it: itself, or what matches `inner` in it. Without one, what matches `orElse` does.
 */
export function useFocusFollows(taskId: string, inner = '', orElse = '') {
  useLayoutEffect(() => {
    return () => {
      if (document.activeElement?.closest('[data-task-id]')?.getAttribute('data-task-id') !== taskId) return
      const find = (selector: string) => document.querySelector<HTMLElement>(selector)
      restoreFocus(() => find(`[data-task-id=${JSON.stringify(taskId)}] ${inner}`) ?? (orElse ? find(orElse) : null))
    }
  }, [taskId, inner, orElse])
}
