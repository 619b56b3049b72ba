import { useEffect, useEffectEvent } from 'react'
import { createListeners } from '../../../bridge/create-listeners'

const updates = createListeners<string>()

/** Tells a call's page that the call has changed, where the change was begun by a page that has gone since. */
export const callUpdated = (callId: string) => updates.notify(callId)

export function useCallUpdates(callId: string, onUpdate: () => void) {
  const update = useEffectEvent((updatedId: string) => {
    if (updatedId === callId) onUpdate()
  })
  useEffect(() => updates.add((updatedId) => update(updatedId)), [])
}
