import type { BrowserWindow } from 'electron'
import type { StartTimer } from '../../bridge/time/start-timer'
import { type CreateWindow, cardWindowOptions, followPageFailure } from '../backend/card-window'
import type { Log } from '../backend/logger'
import { type NotchPlace, notchBounds } from '../backend/notch-place'
import type { NotchSurface } from './notch-surface'

/** The page's ended view outlasts the request to close by a second, and its shape then needs time to fold. */
const NOTCH_REST_FALLBACK_MS = 3_000

type Deps = {
  readonly createWindow: CreateWindow
  readonly platform: string
  readonly log: Log
  readonly later: StartTimer
}

/** The notch as a transparent window over the menu bar, whose page draws the shape. */
export function notchWindow({ createWindow, platform, log, later }: Deps): NotchSurface {
  const shownListeners = new Set<() => void>()
  const goneListeners = new Set<() => void>()
  let current: { readonly window: BrowserWindow; place: NotchPlace } | null = null
  /** Set while a close at rest is pending. */
  let cancelRestLimit: (() => void) | null = null

  function open(place: NotchPlace) {
    stopWaitingForRest()
    if (current?.place.notched !== place.notched) {
      close()
      return create(place)
    }
    current.place = place
    current.window.setBounds(notchBounds(place))
    if (current.window.isVisible()) tell(shownListeners)
  }

  function create(place: NotchPlace) {
    const window = createWindow(
      {
        ...notchBounds(place),
        ...cardWindowOptions(platform),
        movable: false,
        enableLargerThanScreen: true, // Or the system keeps it below the menu bar.
        hiddenInMissionControl: true,
        roundedCorners: false,
      },
      place.notched ? 'notch' : 'notch-capsule',
    )
    current = { window, place }
    window.setAlwaysOnTop(true, 'status')
    window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType: true })
    takePointer(false)
    window.once('ready-to-show', () => {
      if (current?.window !== window) return
      window.showInactive()
      window.setBounds(notchBounds(current.place)) // Showing a window can push it below the menu bar.
      tell(shownListeners)
    })
    followPageFailure(window, (failure) => {
      if (failure.kind === 'load-failed') log.error('notch.load_failed', failure.context)
      else log.error('notch.renderer_gone', failure.context)
      window.destroy()
    })
    window.on('closed', () => {
      if (current?.window !== window) return
      current = null
      stopWaitingForRest()
      tell(goneListeners)
    })
  }

  function close(): boolean {
    const window = current?.window
    current = null
    stopWaitingForRest()
    window?.close()
    return window !== undefined
  }

  function closeWhenAtRest() {
    if (!current || cancelRestLimit) return
    takePointer(false)
    cancelRestLimit = later(NOTCH_REST_FALLBACK_MS, () => {
      log.warn('notch.closed_without_rest', { afterMs: NOTCH_REST_FALLBACK_MS })
      close()
    })
  }

  function stopWaitingForRest() {
    cancelRestLimit?.()
    cancelRestLimit = null
  }

  /** Without `forward` the page would never see the pointer enter its shape. */
  function takePointer(takes: boolean) {
    current?.window.setIgnoreMouseEvents(!takes, { forward: true })
  }

  return {
    open,
    close,
    closeWhenAtRest,
    atRest() {
      if (cancelRestLimit) close()
    },
    isOpen: () => current !== null,
    setInteractive(interactive) {
      if (!cancelRestLimit) takePointer(interactive)
    },
    onShown: (listener) => void shownListeners.add(listener),
    onGone: (listener) => void goneListeners.add(listener),
  }
}

function tell(listeners: ReadonlySet<() => void>) {
  for (const listener of listeners) listener()
}
