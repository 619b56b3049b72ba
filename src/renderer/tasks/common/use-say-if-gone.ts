import { createContext, useContext } from 'react'
import { withSubject } from '../../shared/navigation/late-notes'
import { useIsMounted } from '../../shared/use-is-mounted'
import { useLatest } from '../../shared/use-latest'

/** Shows a failure in the screen's note. */
export const SayFailureContext = createContext<((message: string) => void) | null>(null)

/** The name of what the components inside are about, such as the open task. */
export const FailureSubjectContext = createContext<string | null>(null)

/**
 * For a form or section that shows its own failures. The person may have moved on before the answer came, so the
 * function that this returns puts the message into the screen's note if the component has been unmounted by then, or
 * shows its place for messages no more.
 */
export function useSayIfGone(isShown = true) {
  const sayFailure = useContext(SayFailureContext)
  const around = useContext(FailureSubjectContext)
  const isMounted = useIsMounted()
  const shown = useLatest(isShown)

  /** `subject` is the name of what wasn't saved, since nothing on screen says so any more. */
  return (message: string, subject = around) => {
    if (!isMounted.current || !shown.current) sayFailure?.(withSubject(message, subject))
  }
}
