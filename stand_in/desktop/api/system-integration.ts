/*
 * Imitates the parts of the system that an app reaches through Electron: shell, shortcuts,
 * notifications, clipboard and power. Calls with an outside effect are mostly recorded and change
 * state held in memory, while trashing a file really moves it. Shortcuts and shown notifications
 * wait in maps until a press function looks them up and runs what the app attached. A press that
 * finds nothing throws and lists what is there.
 */
import { EventEmitter } from 'node:events'
import { cp, rm } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename } from 'node:path'
import type { Clipboard, Notification as ElectronNotification, GlobalShortcut, PowerSaveBlocker, Shell } from 'electron'
import { inHome, record } from '../system'
import { showInBrowser } from './browser-window'

/** A local page opens beside the app, where a test can use it. Other addresses are only recorded. */
const LOCAL_PAGE = /^https:\/\/(127\.0\.0\.1|localhost)[:/]/

export const shell = {
  async openExternal(address) {
    // Recorded first, so the call is on record even if the page then fails to open.
    record('shell.openExternal', address)
    if (LOCAL_PAGE.test(address)) await showInBrowser(address)
  },
  async openPath(path) {
    record('shell.openPath', path)
    return ''
  },
  showItemInFolder: (path) => record('shell.showItemInFolder', path),
  async trashItem(path) {
    // Copied, because the trash may be on another volume.
    await cp(path, inHome(homedir(), '.local/share/Trash/files', basename(path)))
    // Runs after the copy has succeeded, so a failed copy leaves the original in place.
    await rm(path)
    record('shell.trashItem', path)
  },
  beep: () => record('shell.beep'),
} satisfies Partial<Shell>

const shortcuts = new Map<string, () => void>()

export const globalShortcut = {
  register(accelerator, run) {
    // The first registration stays: a second one for the same accelerator gets false, and its
    // callback is dropped.
    if (shortcuts.has(accelerator)) return false
    shortcuts.set(accelerator, run)
    record('globalShortcut.register', accelerator)
    return true
  },
  unregister(accelerator) {
    // Recorded only if the accelerator was registered.
    if (shortcuts.delete(accelerator)) record('globalShortcut.unregister', accelerator)
  },
  unregisterAll: () => shortcuts.clear(),
  isRegistered: (accelerator) => shortcuts.has(accelerator),
} satisfies Partial<GlobalShortcut>

export function pressShortcut(accelerator: string) {
  const run = shortcuts.get(accelerator)
  if (!run) throw new Error(`${accelerator} is not registered. Registered: ${[...shortcuts.keys()].join(', ')}`)
  run()
}

/**
 * The shown notifications by their text. A later one with the same text takes the place of the
 * earlier.
 */
const notifications = new Map<string, EventEmitter>()

/** `silent`: the system says neither that it showed a notification nor that it didn't. */
type NotificationBehavior = 'shown' | 'refused' | 'silent' | 'unsupported'
let notificationBehavior: NotificationBehavior = 'shown'

export function setNotificationBehavior(behavior: NotificationBehavior) {
  notificationBehavior = behavior
}

export function Notification(options: Electron.NotificationConstructorOptions = {}): ElectronNotification {
  // The body identifies a notification, and the title does so when there is no body.
  const text = options.body ?? options.title ?? ''
  const notification = Object.assign(new EventEmitter(), {
    ...options,
    show() {
      // A refused notification emits `failed` and then leaves at the next check. The `silent` and
      // `unsupported` behaviours leave there without an event.
      if (notificationBehavior === 'refused') notification.emit('failed', {}, 'Notifications are not allowed')
      if (notificationBehavior !== 'shown') return
      // Stored before `show` is emitted, so a listener can already press or close it.
      notifications.set(text, notification)
      record('notification.shown', { title: options.title, body: options.body })
      notification.emit('show', {})
    },
    close() {
      // Deleting doubles as the check that it was shown, so a second close emits nothing.
      if (notifications.delete(text)) notification.emit('close', {})
    },
  })
  return notification as unknown as ElectronNotification
}
// Attached to the function because Electron has it as a static method.
Notification.isSupported = () => notificationBehavior !== 'unsupported'

export function pressNotification(text: string) {
  const notification = notifications.get(text)
  if (!notification) throw new Error(`No notification says "${text}". Shown: ${[...notifications.keys()].join(', ')}`)
  notification.emit('click', {})
}

let copied = ''

export const clipboard = {
  readText: async () => copied,
  async writeText(text) {
    copied = text
    record('clipboard.writeText', text)
  },
  async clear() {
    copied = ''
  },
} satisfies Partial<Clipboard>

export const powerMonitor = Object.assign(new EventEmitter(), {
  getSystemIdleTime: () => 0,
  getSystemIdleState: () => 'active',
  isOnBatteryPower: () => false,
})

const blockers = new Set<number>()
let lastBlockerId = 0

export const powerSaveBlocker = {
  start(type) {
    // Ids start at 1 and aren't used again after a stop, so an old id can't stop a newer blocker.
    lastBlockerId += 1
    blockers.add(lastBlockerId)
    record('powerSaveBlocker.start', type)
    return lastBlockerId
  },
  stop(id) {
    record('powerSaveBlocker.stop')
    // False for an id that was already stopped or was never given out.
    return blockers.delete(id)
  },
  isStarted: (id) => blockers.has(id),
} satisfies PowerSaveBlocker
