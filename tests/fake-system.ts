// Fakes of what main's services get from the system and from each other.
import type { Log } from '../src/main/backend/logger'
import type { NotificationHost } from '../src/main/backend/notification-host'

/** `events` lists the names of what was logged, oldest first. */
export function fakeLog(): Log & { readonly events: string[] } {
  const events: string[] = []
  const write = (event: string) => void events.push(event)
  return { events, debug: write, info: write, warn: write, error: write }
}

/** Another service's state, which the test pushes. */
export function fakeSource<State>(first: State) {
  const listeners = new Set<(state: State) => void>()
  let state = first
  return {
    getState: () => state,
    onStateChanged(listener: (state: State) => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    push(next: State) {
      state = next
      for (const listener of listeners) listener(next)
    },
  }
}

/** The system says nothing about a notification until the test calls one of its listeners. */
export function fakeNotifications(isSupported = true) {
  type Shown = { title: string; body: string; click?: () => void; show?: () => void; fail?: (error: string) => void }
  const shown: Shown[] = []
  const host: NotificationHost = {
    isSupported: () => isSupported,
    create(content) {
      const notice: Shown = { ...content }
      return {
        onClick: (click) => void Object.assign(notice, { click }),
        onShow: (show) => void Object.assign(notice, { show }),
        onFailed: (fail) => void Object.assign(notice, { fail }),
        onClose() {},
        show: () => void shown.push(notice),
      }
    },
  }
  return { host, shown }
}
