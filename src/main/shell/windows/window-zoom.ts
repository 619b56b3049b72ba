/*
 * Holds two zoom policies: small windows are held at 100 %, and the main window follows the
 * person's steps and remembers the level. The policies work on narrow window types, and two
 * adapters build those from Electron's WebContents. Wheel and menu steps of the main window take
 * the same path: read the current level, compute a bounded next one, apply it, then save it.
 */
import type { Input, WebContents } from 'electron'
import { clamp } from '../../../bridge/clamp'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'

/** Level 0 is 100 %, each whole level 20 % more or less. */
const ACTUAL_SIZE = 0
const ZOOM_STEP = 0.5
const SMALLEST = -3
const LARGEST = 4
/**
 * Levels are fractions read back from the page, so they are compared with a tolerance, not for
 * equality.
 */
const SAME_LEVEL = 0.01

export type ZoomStep = 'in' | 'out' | 'reset'
type FixedZoomWindow = {
  readonly isolateZoom: () => void
  readonly setLevel: (level: number) => void
  readonly limitPinchZoom: () => Promise<void>
  readonly onLoad: (listener: () => void) => void
  readonly onZoom: (listener: (step: 'in' | 'out') => void) => void
  /** The listener answers whether the page may see the key. */
  readonly onKeyDown: (maySee: (input: ZoomKey) => boolean) => void
}
type ZoomKey = Pick<Input, 'key' | 'control' | 'meta'>
type MainZoomWindow = Pick<FixedZoomWindow, 'isolateZoom' | 'setLevel' | 'onLoad' | 'onZoom'> & {
  readonly level: () => number
}
type ZoomMemory = { readonly get: () => number | undefined; readonly set: (level: number) => void }

/** Small windows are sized for their content at 100 %. */
export function keepAtActualSize(window: FixedZoomWindow, platform: string, log: Log) {
  // Runs at once and again after each load, so a newly loaded page is held to the same size and
  // pinch limit.
  const toActualSize = () => {
    window.setLevel(ACTUAL_SIZE)
    window.limitPinchZoom().catch((error) => log.error('zoom.pinch_not_limited', { error: errorMessage(error) }))
  }
  window.isolateZoom()
  toActualSize()
  window.onLoad(toActualSize)
  window.onZoom(() => window.setLevel(ACTUAL_SIZE))
  window.onKeyDown((input) => !isZoomShortcut(input, platform))
}

/** The main window is zoomed by the person, and keeps their level over a restart. */
export function followMainWindowZoom(window: MainZoomWindow, memory: ZoomMemory, log: Log) {
  // Starts from the window's level, not the saved one, so a failed save doesn't throw off the next
  // step.
  function step(towards: ZoomStep) {
    const next = nextZoomLevel(window.level(), towards)
    // At a bound, or at a reset from 100 %, there is nothing to apply or write.
    if (Math.abs(next - window.level()) < SAME_LEVEL) return
    // Goes through the object that was passed in: createMainWindow wraps its setLevel to fit
    // Windows' buttons too.
    window.setLevel(next)
    try {
      memory.set(next)
    } catch (error) {
      log.error('zoom.not_saved', { error: errorMessage(error) })
    }
  }
  window.isolateZoom()
  // Read anew at each load, so a reload brings back the latest saved level. Only a missing one
  // becomes 0.
  window.onLoad(() => window.setLevel(memory.get() ?? ACTUAL_SIZE))
  window.onZoom(step)
  return { step }
}

export function mainZoomWindow(contents: WebContents): MainZoomWindow {
  return {
    // By default Chromium shares a zoom level among pages of the same origin, so zooming one
    // window would zoom others.
    isolateZoom: () => contents.setZoomMode('isolated'),
    level: () => contents.getZoomLevel(),
    setLevel: (level) => contents.setZoomLevel(level),
    onLoad: (listener) => void contents.on('did-finish-load', listener),
    // Electron only reports the wheel's request; the listener has to set the level.
    onZoom: (listener) => void contents.on('zoom-changed', (_event, direction) => listener(direction)),
  }
}

export function fixedZoomWindow(contents: WebContents): FixedZoomWindow {
  return {
    ...mainZoomWindow(contents),
    limitPinchZoom: () => contents.setVisualZoomLevelLimits(1, 1),
    onKeyDown: (maySee) =>
      void contents.on('before-input-event', (event, input) => {
        // Preventing the event keeps the key from the page and also from the menu's shortcuts.
        if (input.type === 'keyDown' && !maySee(input)) event.preventDefault()
      }),
  }
}

/**
 * Clamped after the step: 3.5 goes in to 4, and 4 stays at 4. A reset ignores the current level.
 */
function nextZoomLevel(level: number, step: ZoomStep): number {
  if (step === 'reset') return ACTUAL_SIZE
  const next = level + (step === 'in' ? ZOOM_STEP : -ZOOM_STEP)
  return clamp(next, SMALLEST, LARGEST)
}

/**
 * Both signs of each key count, since + often needs Shift and arrives as = without it.
 */
function isZoomShortcut({ key, control, meta }: ZoomKey, platform: string): boolean {
  return (platform === 'darwin' ? meta : control) && ['+', '=', '-', '_', '0'].includes(key)
}
