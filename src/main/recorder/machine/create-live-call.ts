import { applyLiveCallUpdate, type LiveCall, type LiveCallUpdate } from '../../../bridge/recorder/live-call'

/** The live call of the running recording. Listeners get each update that changed it, never the whole call. */
export function createLiveCall() {
  const listeners = new Set<(update: LiveCallUpdate) => void>()
  let live: LiveCall | null = null

  return {
    get: () => live,
    update(update: LiveCallUpdate) {
      const next = applyLiveCallUpdate(live, update)
      if (next === live) return
      live = next
      for (const listener of listeners) listener(update)
    },
    onChanged(listener: (update: LiveCallUpdate) => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}
