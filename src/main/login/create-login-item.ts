/*
 * Turns opening at login on or off through Electron and reports what the system says afterwards.
 * Changes go through `apply`, which writes, reads back, tells the listeners and throws if the
 * system did not follow. The person's choice is kept in the settings, apart from the system's
 * state, and the default applies only while no choice is saved. Availability is worked out once
 * and decides whether the state is read from the system and may be changed.
 */
import type { App } from 'electron'
import { createListeners } from '../../bridge/create-listeners'
import type { LoginItemAvailability, LoginItemState } from '../../bridge/settings/login-item-state'
import type { Log } from '../backend/logger'
import type { SettingsStore } from '../shell/settings/create-settings-store'

const OPENED_AT_LOGIN_ARG = '--opened-at-login'
const WINDOWS_LOGIN_ITEM_NAME = 'Vemra'
const MAC_LOGIN_ITEMS = 'x-apple.systempreferences:com.apple.LoginItems-Settings.extension'

export type LoginItem = ReturnType<typeof createLoginItem>

export type Installation = {
  readonly platform: string
  readonly isPackaged: boolean
  /** It runs from a Mac's Applications folder. */
  readonly inApplications: boolean
}
type Deps = Installation & {
  readonly host: Pick<App, 'getLoginItemSettings' | 'setLoginItemSettings'>
  readonly execPath: string
  readonly settings: Pick<SettingsStore, 'get' | 'setOpenAtLogin'>
  readonly openExternal: (address: string) => Promise<void>
  readonly log: Log
}

/** Keeps the system's login item in step with the person's choice. */
export function createLoginItem({ host, execPath, settings, openExternal, log, ...installation }: Deps) {
  const { platform } = installation
  const availability = loginItemAvailability(installation)
  // Electron looks for the program up to the path's first space, unless it is quoted. It writes the path without them.
  const windowsEntry = { path: `"${execPath}"`, args: [OPENED_AT_LOGIN_ARG] }
  const listeners = createListeners<LoginItemState>()

  /** Never cached: the person can change it in the system's settings. */
  function getState(): LoginItemState {
    const item = availability === 'available' ? readLoginItem() : { on: false, needsApproval: false }
    return { status: 'ready', availability, ...item }
  }

  function readLoginItem() {
    if (platform === 'win32') {
      // Windows entries are looked up by path and arguments, so the query must use the same ones
      // as the registration.
      const { launchItems } = host.getLoginItemSettings(windowsEntry)
      // An entry can be there and still be switched off in Windows' own startup settings, so its
      // name alone is not enough.
      const on = launchItems.some(({ name, enabled }) => name === WINDOWS_LOGIN_ITEM_NAME && enabled)
      return { on, needsApproval: false }
    }
    const { status, openAtLogin } = host.getLoginItemSettings() // An older macOS gives no status.
    // A status outweighs `openAtLogin`: 'not-registered' reads as off even when `openAtLogin` is
    // true.
    return { on: status ? status === 'enabled' : openAtLogin, needsApproval: status === 'requires-approval' }
  }

  function apply(on: boolean): LoginItemState {
    // Elsewhere than on Windows this is false, and spreading false adds no fields.
    const entry = platform === 'win32' && { ...windowsEntry, enabled: true, name: WINDOWS_LOGIN_ITEM_NAME }
    host.setLoginItemSettings({ openAtLogin: on, ...entry })
    const state = getState()
    // Listeners get the state as read back, and before the check, so they hear of it even when the
    // change was not taken.
    listeners.notify(state)
    if (state.on !== on && !state.needsApproval) {
      throw new Error(`The computer did not take the change to opening at login: asked for ${on ? 'on' : 'off'}`)
    }
    return state
  }

  return {
    getState,
    onStateChanged: listeners.add,
    set(on: boolean) {
      if (availability !== 'available') {
        throw new Error(`Opening at login can't be changed on this copy: ${availability}`)
      }
      // Saved before the system is asked, unlike the default: the choice stands even if `apply`
      // throws, and no default will override it.
      settings.setOpenAtLogin(on)
      // The change itself happens inside this argument, so a throw from `apply` leaves no log
      // entry.
      log.info('open_at_login.set', { on, needsApproval: apply(on).needsApproval })
    },
    async openLoginItems() {
      if (platform !== 'darwin') throw new Error('Login Items are in System Settings on a Mac only')
      await openExternal(MAC_LOGIN_ITEMS)
    },
    /** Saves only after the system took the change, so that a failure is tried again at the next start. */
    applyDefaultIfNeeded() {
      if (!shouldApplyDefault(availability, settings.get().openAtLogin)) return
      const { needsApproval } = apply(true)
      settings.setOpenAtLogin(true)
      log.info('open_at_login.default_applied', { needsApproval })
    },
    wasOpenedAtLogin(argv: readonly string[]): boolean {
      if (platform === 'darwin') return host.getLoginItemSettings().wasOpenedAtLogin
      return platform === 'win32' && argv.includes(OPENED_AT_LOGIN_ARG)
    },
  }
}

export function loginItemAvailability({ platform, isPackaged, inApplications }: Installation): LoginItemAvailability {
  // This comes before the folder check, so an unpackaged Mac copy counts as 'dev-copy' and is not
  // offered the move.
  if (!isPackaged) return 'dev-copy'
  if (platform === 'darwin') return inApplications ? 'available' : 'outside-applications'
  return platform === 'win32' ? 'available' : 'unsupported-system'
}

function shouldApplyDefault(availability: LoginItemAvailability, choice: boolean | undefined): boolean {
  // False is a choice too. Only undefined lets the default in.
  return availability === 'available' && choice === undefined
}
