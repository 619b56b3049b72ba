/*
 * Keeps one store of sends and discards for everything below it, points it at the current scope,
 * and refreshes it every second while a write in that scope is still followed.
 */
import { createContext, type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from 'react'
import { useInboxScope } from '../../../shared/workspace/use-inbox-scope'
import type { PillControls } from '../../count/use-inbox-pill'
import { createEmailWritesStore, type EmailWritesStore, isFollowed } from './create-email-writes-store'

const EMAIL_WRITES_POLL_MS = 1_000

const EmailWritesContext = createContext<EmailWritesStore | null>(null)

/** Null outside a provider. */
export const useEmailWritesStore = () => useContext(EmailWritesContext)

type Props = { readonly userId: string; readonly pill: PillControls; readonly children: ReactNode }

/** Holds sends and discards in the frame, so that their results survive a change of area. */
export function EmailWritesProvider({ userId, pill, children }: Props) {
  const { key, workspace } = useInboxScope(userId)
  // The initializer runs once, so the store outlives every render and keeps the first pill it was
  // given.
  const [store] = useState(() => createEmailWritesStore(pill))
  // The snapshot is a boolean, so a store change renders the provider only when following starts
  // or stops.
  const isFollowing = useSyncExternalStore(store.subscribe, () => [...store.entries(key).values()].some(isFollowed))

  useEffect(() => {
    // Without both a key and a workspace the store gets no scope at all.
    store.setScope(key === null || workspace === null ? null : { key, workspace })
  }, [store, key, workspace])
  useEffect(() => {
    if (!isFollowing) return
    const timer = setInterval(store.refresh, EMAIL_WRITES_POLL_MS)
    return () => clearInterval(timer)
  }, [store, isFollowing])

  return <EmailWritesContext value={store}>{children}</EmailWritesContext>
}
