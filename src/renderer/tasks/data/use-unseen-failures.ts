import { useEffect, useEffectEvent, useState } from 'react'
import type { TaskSaveFailure } from '../edits/save-failure'

/**
 * A failed save shows at its row or card, and in the panel. When it has none on screen, because another place is open
 * or the row was scrolled away, it goes into the note. Only the page knows what each view has rendered, so this asks it.
 */
export function useUnseenFailures(failures: ReadonlyMap<string, TaskSaveFailure>, say: (text: string) => void) {
  const [known] = useState(() => new WeakSet<TaskSaveFailure>())
  const sayUnlessShown = useEffectEvent((message: string) => {
    const alerts = [...document.querySelectorAll('[role="alert"]')]
    if (!alerts.some(({ textContent }) => textContent.includes(message))) say(message)
  })
  useEffect(() => {
    for (const failure of failures.values()) {
      if (!known.has(failure)) sayUnlessShown(failure.message)
      known.add(failure)
    }
  }, [failures, known])
}
