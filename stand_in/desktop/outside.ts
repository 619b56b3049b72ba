/*
 * Answers the app's calls for shell, shortcuts, dialogs, notifications, clipboard and power from
 * state kept in this module, and passes many of them to `record`. That state is shared by the
 * whole process. The exported press and answer functions play the person: they run a callback or
 * emit an event on what the app has registered or shown before, and throw if there is no such
 * thing.
 */
import { EventEmitter } from 'node:events'
import type { Clipboard, Dialog, Notification as ElectronNotification, GlobalShortcut, Shell } from 'electron'
import { showInBrowser } from './browser-window'
import { record } from './system'

/** A page of this computer opens beside the app, where a test can press its buttons. Others are only recorded. */
const LOCAL_PAGE = /^https:\/\/(127\.0\.0\.1|localhost)[:/]/

export const shell = {
  async openExternal(address) {
    record('shell.openExternal', address)
    if (LOCAL_PAGE.test(address)) await showInBrowser(address)
  },
  async openPath(path) {
    record('shell.openPath', path)
    return ''
  },
  showItemInFolder: (path) => record('shell.showItemInFolder', path),
  trashItem: async (path) => record('shell.trashItem', path),
  beep: () => record('shell.beep'),
} satisfies Partial<Shell>

const shortcuts = new Map<string, () => void>()

export const globalShortcut = {
  register(accelerator, run) {
    // The first callback stays: a second registration changes and records nothing.
    if (shortcuts.has(accelerator)) return false
    shortcuts.set(accelerator, run)
    record('globalShortcut.register', accelerator)
    return true
  },
  unregister(accelerator) {
    if (shortcuts.delete(accelerator)) record('globalShortcut.unregister', accelerator)
  },
  unregisterAll: () => shortcuts.clear(),
  isRegistered: (accelerator) => shortcuts.has(accelerator),
} satisfies Partial<GlobalShortcut>

export function pressShortcut(accelerator: string) {
  const run = shortcuts.get(accelerator)
  if (!run) throw new Error(`Nobody registered ${accelerator}, only: ${[...shortcuts.keys()].join(', ')}`)
  run()
}

/** What the person will answer to the next dialogs. Without an answer they cancel. */
const dialogAnswers: object[] = []
/**
 * All dialog kinds share this queue, first in, first out. An answer must be queued before its
 * dialog opens, because `askPerson` takes one at the moment of the call.
 */
export const answerNextDialog = (answer: object) => void dialogAnswers.push(answer)

/**
 * The answer is laid over the cancelled result, so it may be partial: `{ response: 1 }` gives `{
 * response: 1, checkboxChecked: false }`. An open dialog's answer has to bring `canceled: false`
 * itself, or its files come back as cancelled.
 */
function askPerson<Answer>(name: string, cancelled: Answer) {
  return async (...args: readonly unknown[]): Promise<Answer> => {
    record(`dialog.${name}`, args.at(-1)) // Before it stands the window, where there is one.
    return { ...cancelled, ...dialogAnswers.shift() }
  }
}

export const dialog = {
  showOpenDialog: askPerson('showOpenDialog', { canceled: true, filePaths: [] as string[] }),
  showSaveDialog: askPerson('showSaveDialog', { canceled: true, filePath: '' }),
  showMessageBox: askPerson('showMessageBox', { response: 0, checkboxChecked: false }),
  showErrorBox: (title, content) => record('dialog.showErrorBox', { title, content }),
} satisfies Partial<Dialog>

const notices = new Map<string, EventEmitter>()

/**
 * Since it returns an object, `new Notification(…)` yields that emitter and not `this`.
 */
export function Notification(options: Electron.NotificationConstructorOptions = {}): ElectronNotification {
  const text = options.body ?? options.title ?? ''
  const notice = Object.assign(new EventEmitter(), {
    ...options,
    show() {
      notices.set(text, notice)
      record('notification.shown', { title: options.title, body: options.body })
      notice.emit('show', {})
    },
    close() {
      // Only a notice that is still listed emits `close`, so closing twice tells the app once.
      if (notices.delete(text)) notice.emit('close', {})
    },
  })
  return notice as unknown as ElectronNotification
}
Notification.isSupported = () => true

export function pressNotification(text: string) {
  const notice = notices.get(text)
  if (!notice) throw new Error(`No notification says "${text}", only: ${[...notices.keys()].join(', ')}`)
  // The notice stays listed after a click and can be pressed again until it is closed.
  notice.emit('click', {})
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
