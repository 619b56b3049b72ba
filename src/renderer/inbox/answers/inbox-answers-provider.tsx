/*
 * Creates one answers store and shares it through context. The store is refreshed when the scope
 * key appears or changes, and polled while an answer that it didn't send itself is on its way.
 */
import { createContext, type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from 'react'
import { useHeldText } from '../../shared/unsent/held-texts'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import type { PillControls } from '../count/use-inbox-pill'
import { type AnswersStore, createAnswersStore } from './create-answers-store'

const INBOX_ANSWER_POLL_MS = 1_000

const AnswersContext = createContext<AnswersStore | null>(null)

type Props = { readonly userId: string; readonly pill: PillControls; readonly children: ReactNode }

/** Holds the answers in the frame, so that one that is typed or on its way survives a change of area. */
export function InboxAnswersProvider({ userId, pill, children }: Props) {
  const { key } = useInboxScope(userId)
  // The initializer runs once per mount, so a later `pill` prop doesn't reach the store.
  const [store] = useState(() => createAnswersStore(pill))
  useHeldText(store.holdsText)
  // The snapshot is a boolean, so typing doesn't render the provider again.
  const isSentElsewhere = useSyncExternalStore(
    store.subscribe,
    () => key !== null && [...store.entries(key).values()].some(({ sending }) => sending?.own === false),
  )

  useEffect(() => {
    if (key !== null) store.refresh(key)
  }, [store, key])
  useEffect(() => {
    // Own sends need no polling, as their call returns the result.
    if (key === null || !isSentElsewhere) return
    const timer = setInterval(() => store.refresh(key), INBOX_ANSWER_POLL_MS)
    return () => clearInterval(timer)
  }, [store, key, isSentElsewhere])

  return <AnswersContext value={store}>{children}</AnswersContext>
}

export function useAnswersStore(): AnswersStore {
  const store = useContext(AnswersContext)
  if (!store) throw new Error('The inbox needs an InboxAnswersProvider around it')
  return store
}
