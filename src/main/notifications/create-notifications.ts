import { type ComputerSystem, computerSystem } from '../../bridge/computer-system'
import { APP_ID } from '../backend/build-settings'
import type { Log } from '../backend/logger'

export type NotificationsState = {
  readonly status: 'ready'
  readonly system: ComputerSystem
  readonly canOpenSettings: boolean
  /** The notice that the system refused a meeting reminder is up. */
  readonly reminderRefused: boolean
}

type Deps = {
  /** Node's name for the system. */
  readonly platform: string
  readonly openExternal: (address: string) => Promise<void>
  readonly log: Log
}

/** The bridge area `notifications`. */
export function createNotifications({ platform, openExternal, log }: Deps) {
  const system = computerSystem(platform)
  const address = notificationSettingsAddress(system)
  const listeners = new Set<(state: NotificationsState) => void>()
  let state: NotificationsState = { status: 'ready', system, canOpenSettings: address !== null, reminderRefused: false }
  let wasRaised = false

  function setRefused(reminderRefused: boolean) {
    if (reminderRefused === state.reminderRefused) return
    state = { ...state, reminderRefused }
    for (const listener of listeners) listener(state)
  }

  return {
    getState: () => state,
    onStateChanged(listener: (state: NotificationsState) => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    async openSettings() {
      if (address === null) throw new Error(`This system has no notification settings Vemra can open: ${platform}`)
      await openExternal(address)
      log.info('notifications.settings_opened')
    },
    /** Raises the notice once per run: somebody who has closed it knows. */
    reminderRefused() {
      if (wasRaised) return
      wasRaised = true
      log.info('notifications.reminder_refused_notice')
      setRefused(true)
    },
    dismissRefused: () => setRefused(false),
  }
}

function notificationSettingsAddress(system: ComputerSystem): string | null {
  if (system === 'mac') return `x-apple.systempreferences:com.apple.Notifications-Settings.extension?id=${APP_ID}`
  return system === 'windows' ? 'ms-settings:notifications' : null
}
