import { useCallback } from 'react'
import { createListeners } from '../../../../bridge/create-listeners'
import { useKeptPages } from '../../../shared/reads/kept-pages'
import { useHeldText } from '../../../shared/unsent/held-texts'
import { useIsMounted } from '../../../shared/use-is-mounted'

/** Hands each waiting body to `take` once: now, or when its send fails. Returns the function that stops this. */
export type FollowUnsent = (take: (body: string) => void) => () => void

/**
 * Comments that failed after their panel had closed, or were never sent, wait here for the task's next box, until the
 * person signs out. So does time that was typed but not added.
 */
export function useUnsentComments(conversationKey: string | null) {
  const store = useKeptPages()?.of(createUnsentComments)
  const isMounted = useIsMounted()
  useHeldText(store?.holdsText)
  const followUnsent = useCallback<FollowUnsent>(
    (take) => (store && conversationKey ? store.follow(conversationKey, take) : () => {}),
    [store, conversationKey],
  )
  function keepIfGone(body: string) {
    if (!isMounted.current && conversationKey) store?.keep(conversationKey, body)
  }
  const keepDraft = (body: string) => conversationKey !== null && store?.keep(conversationKey, body)
  const replyKey = (commentId: string) => `${conversationKey} ${commentId}`
  /** The same for the box under a comment, whose text comes back with its next "Reply". */
  const replies = {
    isWaiting: (commentId: string) => store?.holds(replyKey(commentId)) ?? false,
    follow: (commentId: string, take: (body: string) => void) => store?.follow(replyKey(commentId), take),
    keep: (commentId: string, body: string) => store?.keep(replyKey(commentId), body),
  }
  return { followUnsent, keepIfGone, keepDraft, replies }
}

function createUnsentComments() {
  const bodies = new Map<string, readonly string[]>()
  const listeners = createListeners()
  return {
    keep(key: string, body: string) {
      bodies.set(key, [...(bodies.get(key) ?? []), body])
      listeners.notify()
    },
    follow(key: string, take: (body: string) => void) {
      function handOver() {
        for (const body of bodies.get(key) ?? []) take(body)
        bodies.delete(key)
      }
      handOver()
      return listeners.add(handOver)
    },
    holds: (key: string) => bodies.has(key),
    holdsText: () => bodies.size > 0,
    /** Nothing is dropped: a key names its workspace, so a comment waits until the person is back there. */
    keepOnly() {},
  }
}
