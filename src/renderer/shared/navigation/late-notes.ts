import { useCallback, useLayoutEffect, useRef } from 'react'
import { setToastPlace, toastsFromHere } from '../overlays/toast-list'
import { useKeptPages } from '../reads/kept-pages'
import { useIsMounted } from '../use-is-mounted'
import { useLatest } from '../use-latest'
import { useInboxScope } from '../workspace/use-inbox-scope'

type Say = (text: string) => void

/** For a note that stands alone: the name of what the message is about, before it. */
export const withSubject = (message: string, subject?: string | null) =>
  subject ? `“${subject}”: ${message}` : message

/**
 * For work that may end after its screen has gone, and for stores without a screen. Call it when the work begins, and
 * what it returns with a failure that names the thing: it shows as a note, wherever the person is by then.
 */
export function lateNoteFromHere(): Say {
  const { showToast } = toastsFromHere()
  return (message) => void showToast({ message, tone: 'error' })
}

/** For a screen with a place of its own for failures. The stable function shows a text only once that screen is gone. */
export function useSayAfterLeaving(): Say {
  const say = useRef<Say | null>(null)
  useLayoutEffect(() => {
    say.current = null
    return () => {
      say.current = lateNoteFromHere() // The frame hasn't yet told the next workspace.
    }
  }, [])
  return useCallback((text) => say.current?.(text), [])
}

/** The same for a list that stays mounted while another one shows in its place. */
export function useSayUnlessShown(isShown: boolean): Say {
  const sayAfterLeaving = useSayAfterLeaving()
  const isMounted = useIsMounted()
  const latest = useLatest(isShown)
  return useCallback(
    (text) => {
      sayAfterLeaving(text)
      if (isMounted.current && !latest.current) lateNoteFromHere()(text)
    },
    [sayAfterLeaving, isMounted, latest],
  )
}

/** Tells the notes of whom and of which workspace they are. The signed-in frame calls it. */
export function useNotePlace(userId: string) {
  const scope = useInboxScope(userId).key
  const workspaces = useKeptPages()?.workspaces
  const workspaceName = (workspaces?.status === 'ready' && workspaces.chosen?.name) || null
  useLayoutEffect(() => setToastPlace({ userId, scope, workspaceName }), [userId, scope, workspaceName])
  useLayoutEffect(() => () => setToastPlace('signed-out'), [])
}
