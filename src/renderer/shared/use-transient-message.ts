import { useTransientState } from './use-transient-state'

/** Long enough to read a short message beside a control. */
const MESSAGE_MS = 8000

/** A message that clears itself. A new one restarts the timer. */
export function useTransientMessage() {
  const [shown, setShown] = useTransientState<{ readonly text: string }>(MESSAGE_MS)
  return { message: shown?.text ?? null, say: (text: string | null) => setShown(text === null ? null : { text }) }
}
