import { createContext, type ReactNode, useCallback, useContext, useState } from 'react'
import { Toast } from '../overlays/toast'
import { useIsMounted } from '../use-is-mounted'
import { useLatest } from '../use-latest'
import { useInboxScope } from '../workspace/use-inbox-scope'

type Say = (text: string) => void

const LateNotesContext = createContext<Say | null>(null)

/** Shows the outcome of a write whose screen was left before the answer came, unless the workspace has changed since. */
export function LateNotesProvider({ userId, children }: { readonly userId: string; readonly children: ReactNode }) {
  const [note, setNote] = useState<{ readonly id: number; readonly text: string } | null>(null)
  const scope = useInboxScope(userId).key
  const currentScope = useLatest(scope)
  const say = useCallback<Say>(
    (text) => {
      if (currentScope.current === scope) setNote((before) => ({ id: (before?.id ?? 0) + 1, text }))
    },
    [scope, currentScope],
  )
  return (
    <LateNotesContext value={say}>
      {children}
      {note && <Toast key={note.id} text={note.text} isError onClose={() => setNote(null)} />}
    </LateNotesContext>
  )
}

/** For a screen with a note of its own. The stable function that this returns shows a text only once that screen is gone. */
export function useSayAfterLeaving(): Say {
  const say = useLatest(useContext(LateNotesContext))
  const isMounted = useIsMounted()
  return useCallback(
    (text) => {
      if (!isMounted.current) say.current?.(text)
    },
    [say, isMounted],
  )
}
