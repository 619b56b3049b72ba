/*
 * Keeps the lists of windows and devices for the setup, each as loading, ready or failed, and
 * reports through `onChanged` when a read or check ends. While the window tiles show, a timer
 * compares them with the windows that are still open, and a new window leads to a quiet read of
 * the whole list. The read counters let late answers be dropped, and the two flags keep a check
 * from being armed during a read or another check.
 */
import type { ClipDevices, ClipWindow } from '../../../bridge/clips/clip-recording'
import { CLIP_WINDOWS_CHECK_MS, followOpenWindows, type Setup } from '../../../bridge/clips/clip-setup'
import type { StartTimer } from '../../../bridge/time/start-timer'
import type { NativeClipSurface } from '../../backend/clip-notch-protocol'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'

export type ListDeps = {
  readonly recorder: {
    readonly listWindows: () => Promise<readonly ClipWindow[]>
    readonly openWindowIds: () => Promise<readonly string[]>
    readonly listDevices: () => Promise<ClipDevices>
  }
  readonly native: Pick<NativeClipSurface, 'showClipPictures'>
  readonly log: Log
  readonly later: StartTimer
}

/** The windows and devices that the setup in the notch offers. Only the latest read of each counts. */
export function createNotchLists({ recorder, native, log, later }: ListDeps, onChanged: () => void) {
  let windows: Setup['windows'] = { status: 'loading' }
  let devices: Setup['devices'] = { status: 'loading' }
  let windowsRead = 0
  let devicesRead = 0
  let readingWindows = false
  let checkingWindows = false
  let stopWindowsCheck: (() => void) | null = null

  /** A quiet read leaves the tiles in place, also when it fails. */
  async function readWindows({ quiet = false } = {}) {
    const read = ++windowsRead
    readingWindows = true
    if (!quiet) windows = { status: 'loading' }
    try {
      const items = await recorder.listWindows()
      // An overtaken read leaves `readingWindows` true on purpose: the newer read is still
      // running, and clears it when it ends.
      if (read !== windowsRead) return
      native.showClipPictures(items.map(({ id, preview, icon }) => ({ id, preview, icon })))
      windows = { status: 'ready', items }
    } catch (error) {
      if (read !== windowsRead) return
      if (quiet) log.warn('clips.native_panel_windows_reread_failed', { error: errorMessage(error) })
      else log.error('clips.native_panel_windows_failed', { error: errorMessage(error) })
      if (!quiet) windows = { status: 'failed' }
    }
    readingWindows = false
    onChanged()
  }

  async function checkWindows() {
    // The counter is only noted, not raised. If a read begins during the check, its list is newer
    // and the check's answer is dropped.
    const read = windowsRead
    stopWindowsCheck = null
    checkingWindows = true
    try {
      const openIds = await recorder.openWindowIds()
      if (read === windowsRead && windows.status === 'ready') {
        const { kept, hasNew } = followOpenWindows(windows.items, openIds)
        windows = { status: 'ready', items: kept }
        // This sets `readingWindows` before its first await, so the `onChanged` below can't arm
        // another check until the read has ended. The kept tiles stay on show meanwhile.
        if (hasNew) void readWindows({ quiet: true })
      }
    } catch (error) {
      log.warn('clips.native_panel_windows_check_failed', { error: errorMessage(error) })
    }
    checkingWindows = false
    onChanged()
  }

  async function readDevices() {
    const read = ++devicesRead
    devices = { status: 'loading' }
    try {
      const items = await recorder.listDevices()
      if (read !== devicesRead) return
      devices = { status: 'ready', items }
    } catch (error) {
      if (read !== devicesRead) return
      log.error('clips.native_panel_devices_failed', { error: errorMessage(error) })
      devices = { status: 'failed' }
    }
    onChanged()
  }

  return {
    readWindows,
    readDevices,
    current: () => ({ windows, devices }),
    /** Arms one check. Each check ends in `onChanged`, whose view arms the next. */
    watchWindows(showsTiles: boolean) {
      if (!showsTiles || windows.status !== 'ready') {
        stopWindowsCheck?.()
        stopWindowsCheck = null
      } else if (!readingWindows && !checkingWindows) {
        // An armed check is left alone, so frequent redraws don't keep pushing it back.
        stopWindowsCheck ??= later(CLIP_WINDOWS_CHECK_MS, () => void checkWindows())
      }
    },
  }
}
