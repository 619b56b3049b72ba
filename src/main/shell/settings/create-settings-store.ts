/*
 * Keeps the settings in memory and in one JSON file, and tells listeners about changes. The file
 * is read when the store is created. A setter then copies the saved values with one of them
 * changed, replaces the file, updates memory and notifies, in that order. Memory and file hold
 * only what was found or chosen; `get` fills the gaps with the defaults each time, so a default
 * isn't written to the file by another setting's change.
 */
import { readFileSync, renameSync } from 'node:fs'
import { z } from 'zod'
import { createListeners } from '../../../bridge/create-listeners'
import { NOTCH_CHOICES } from '../../../bridge/settings/settings-state'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import { isHeld, replaceFile, START_LIMIT_MS, whenFreeSync } from '../../backend/replace-file'

/**
 * Each schema checks what the file holds and also gives the type of the setter's value, so a new
 * setting starts here.
 */
const SAVED = {
  recordVideo: z.boolean(),
  openAtLogin: z.boolean(),
  meetingReminders: z.boolean(),
  menuBarMeeting: z.boolean(),
  nightUpdate: z.boolean(),
  moveToApplicationsDeclined: z.boolean(),
  dismissedUpdateVersion: z.string(),
  floatingView: z.enum(['full', 'pill']),
  notchChoice: z.enum(NOTCH_CHOICES),
  recordLocallyWarningSeen: z.boolean(),
  theme: z.enum(['light', 'dark', 'system']),
  zoomLevel: z.number(),
}
type Saved = { readonly [Key in keyof typeof SAVED]?: z.infer<(typeof SAVED)[Key]> }
/**
 * A key with a default is always present. Others, such as `openAtLogin`, may be undefined, which
 * means that no choice is known.
 */
export type Settings = Saved & Required<Pick<Saved, keyof typeof DEFAULTS>>

/**
 * `satisfies` checks the values but keeps the exact keys, from which `Settings` learns which ones
 * are required.
 */
const DEFAULTS = {
  recordVideo: true,
  meetingReminders: true,
  menuBarMeeting: true,
  nightUpdate: false,
  theme: 'system',
  notchChoice: 'auto',
  floatingView: 'full',
} satisfies Saved

export type SettingsStore = ReturnType<typeof createSettingsStore>
type Options = { readonly filePath: string | null; readonly log: Log; readonly now?: () => number }

/** The settings of this computer. Without a file they are kept in memory only. */
export function createSettingsStore({ filePath, log, now = Date.now }: Options) {
  const listeners = createListeners<Settings>()
  const read = (limitMs?: number) => (filePath ? readSettings(filePath, log, now, limitMs) : {})
  /** Null while another program has held the file since the start. The next change reads it first. */
  let saved = read(START_LIMIT_MS)

  /** While they are unknown, the start must not take "open at login" for a choice that was never made. */
  const get = (): Settings => ({ ...DEFAULTS, ...(saved ?? { openAtLogin: false }) })
  const setterOf =
    <Key extends keyof Saved>(key: Key) =>
    (value: NonNullable<Saved[Key]>) => {
      try {
        // Only null leads to another read. An empty object means that the content is known, and
        // the change can build on it.
        const before = saved ?? read()
        if (!before) throw new Error('Another program holds the file')
        const next = { ...before, [key]: value }
        if (filePath) replaceFile(filePath, JSON.stringify(next))
        // Comes after the write, so that a failed one leaves `get` with the old value.
        saved = next
      } catch (error) {
        throw new Error(`The settings could not be saved: ${errorMessage(error)}`, { cause: error })
      }
      // Stands outside the `try`, so that an error thrown here isn't reported as a failed save.
      listeners.notify(get())
    }

  return {
    get,
    onChanged: listeners.add,
    setRecordVideo: setterOf('recordVideo'),
    setOpenAtLogin: setterOf('openAtLogin'),
    setMeetingReminders: setterOf('meetingReminders'),
    setMenuBarMeeting: setterOf('menuBarMeeting'),
    setNightUpdate: setterOf('nightUpdate'),
    declineMoveToApplications: () => setterOf('moveToApplicationsDeclined')(true),
    dismissUpdate: setterOf('dismissedUpdateVersion'),
    setFloatingView: setterOf('floatingView'),
    setNotchChoice: setterOf('notchChoice'),
    setRecordLocallyWarningSeen: setterOf('recordLocallyWarningSeen'),
    setTheme: setterOf('theme'),
    setZoomLevel: setterOf('zoomLevel'),
  }
}

/**
 * Unknown keys stay in the file, for other versions of the app. An invalid value is dropped on its own. Null when another
 * program still holds the file after the limit.
 */
function readSettings(filePath: string, log: Log, now: () => number, limitMs?: number): Saved | null {
  let text: string
  try {
    text = whenFreeSync(() => readFileSync(filePath, 'utf8'), { limitMs })
  } catch (error) {
    // ENOENT means that nothing has been saved yet, which needs no warning.
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') {
      log.warn('settings.unreadable', { error: errorMessage(error) })
    }
    return isHeld(error) ? null : {}
  }
  try {
    // An array or a bare value fails as a record and is treated like broken JSON.
    const found = z.record(z.string(), z.unknown()).parse(JSON.parse(text))
    // From `{"theme":"sepia","zoomLevel":1}` only `zoomLevel` is left. The bad theme stays on disk
    // until the next change replaces the file.
    return Object.fromEntries(Object.entries(found).filter(([key, value]) => isValid(key, value, log)))
  } catch (error) {
    log.warn('settings.unreadable', { error: errorMessage(error) })
    setAside(filePath, log, now)
    return {}
  }
}

function isValid(key: string, value: unknown, log: Log): boolean {
  const schema = (SAVED as Partial<Record<string, z.ZodType>>)[key]
  // A key without a schema is kept unchecked, so its value may have any shape.
  if (!schema || schema.safeParse(value).success) return true
  log.warn('settings.value_dropped', { key })
  return false
}

function setAside(filePath: string, log: Log, now: () => number) {
  try {
    // With 1234 as the time, settings.json becomes settings.json.unreadable-1234. Moving it away
    // keeps its text from being replaced at the next change.
    whenFreeSync(() => renameSync(filePath, `${filePath}.unreadable-${now()}`))
  } catch (error) {
    // A failed rename is only logged, so the app still starts, with its defaults.
    log.warn('settings.not_set_aside', { error: errorMessage(error) })
  }
}
