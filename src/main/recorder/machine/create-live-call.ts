import { createListeners } from '../../../bridge/create-listeners'
import { applyLiveCallUpdate, type LiveCall, type LiveCallUpdate } from '../../../bridge/recorder/live-call'

/** The live call of the running recording. Listeners get each update that changed it, never the whole call. */
export function createLiveCall() {
  const listeners = createListeners<LiveCallUpdate>()
  let live: LiveCall | null = null

  return {
    get: () => live,
    update(update: LiveCallUpdate) {
      const next = applyLiveCallUpdate(live, update)
      if (next === live) return
      live = next
      listeners.notify(update)
    },
    onChanged: listeners.add,
  }
}
