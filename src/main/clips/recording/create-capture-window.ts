import type { BrowserWindow } from 'electron'
import { CAPTURE_WINDOW_ARGUMENT } from '../../../bridge/bridge-for'
import type { CaptureCommand } from '../../../bridge/clips/capture-messages'
import { IPC_CHANNELS } from '../../../bridge/contract'
import type { StartTimer } from '../../../bridge/time/start-timer'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import type { createAppWindow } from '../../shell/windows/create-app-window'

/** The session that may use screen and camera. The bubble shares it, since a device's id differs by session. */
export const CLIP_CAPTURE_PARTITION = 'clip-capture'
const CLIP_CAPTURE_HASH = 'clip-capture'
const CAPTURE_READY_LIMIT_MS = 15_000

const WINDOW_OPTIONS = {
  title: 'Vemra clip',
  show: false,
  width: 320,
  height: 240,
  skipTaskbar: true,
  focusable: false,
  paintWhenInitiallyHidden: true,
}
const PAGE_PREFERENCES = {
  partition: CLIP_CAPTURE_PARTITION,
  additionalArguments: [CAPTURE_WINDOW_ARGUMENT],
  backgroundThrottling: false,
}

export type CaptureWindow = ReturnType<typeof createCaptureWindow>

type Deps = {
  readonly createWindow: typeof createAppWindow
  /** The window went away by itself. */
  readonly onGone: () => void
  readonly log: Log
  readonly later: StartTimer
}

type Opened = {
  readonly window: BrowserWindow
  readonly ready: Promise<void>
  /** Settles `ready`. Only the first call counts. */
  readonly endLoading: (error?: Error) => void
}

/** The hidden window whose page holds the media. A page records one clip at most. */
export function createCaptureWindow({ createWindow, onGone, log, later }: Deps) {
  let opened: Opened | null = null

  function openWindow(): Opened {
    const window = createWindow(WINDOW_OPTIONS, CLIP_CAPTURE_HASH, true, PAGE_PREFERENCES)
    const stopTimer = later(CAPTURE_READY_LIMIT_MS, () => {
      log.error('clips.capture_window_not_ready', { limitMs: CAPTURE_READY_LIMIT_MS })
      drop('The capture window did not load in time')
    })
    let endLoading: Opened['endLoading'] = () => {}
    const ready = new Promise<void>((resolve, reject) => {
      endLoading = (error) => {
        stopTimer()
        if (error) reject(error)
        else resolve()
      }
    })

    // A lost page is destroyed with its window, which keeps the shell from reloading it.
    function gone(reason: string) {
      if (opened?.window !== window) return
      drop(`The capture window went away while loading (${reason})`)
      log.warn('clips.capture_window_gone', { reason })
      onGone()
    }
    window.on('closed', () => gone('closed'))
    window.webContents.on('render-process-gone', (_event, { reason }) => gone(reason))
    return { window, ready, endLoading }
  }

  /** `loadFailure` rejects an open that is still under way. */
  function drop(loadFailure: string) {
    if (!opened) return
    const { window, endLoading } = opened
    opened = null
    endLoading(new Error(loadFailure))
    if (!window.isDestroyed()) window.destroy()
  }

  const contents = () => (opened && !opened.window.isDestroyed() ? opened.window.webContents : null)
  const isCaptureSender = (senderId: number) => contents()?.id === senderId

  return {
    isCaptureSender,
    /** Resolves when the page has said that it is ready. */
    async open() {
      opened ??= openWindow()
      await opened.ready
    },
    pageReady(senderId: number) {
      if (isCaptureSender(senderId)) opened?.endLoading()
    },
    send(command: CaptureCommand) {
      try {
        contents()?.send(IPC_CHANNELS.clipCaptureCommand, command)
      } catch (error) {
        log.error('clips.capture_command_failed', { command: command.type, error: errorMessage(error) })
      }
    },
    close: () => drop('The capture window was closed'),
  }
}
