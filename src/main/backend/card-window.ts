// What all small frameless windows share: their options, and where a card goes on the screen.
import type { BrowserWindow, BrowserWindowConstructorOptions, Rectangle } from 'electron'

/** The page leaves 16 px around its card for the shadow, so the window needs no margin. */
const CARD_WINDOW_WIDTH = 376
const CARD_WINDOW_MARGIN = 0
const CARD_OBSTACLE_GAP = 8
/** Until the page has measured its card. */
export const CARD_START_HEIGHT = 260
/** Chromium's code for a load that was cancelled, as by closing the window. */
const ERR_ABORTED = -3

export type CreateWindow = (options: BrowserWindowConstructorOptions, hash: string) => BrowserWindow
type PageFailure = {
  readonly kind: 'load-failed' | 'renderer-gone'
  /** For the log. */
  readonly context: Readonly<Record<string, unknown>>
}

export function cardWindowOptions(platform: string): BrowserWindowConstructorOptions {
  return {
    title: 'Vemra',
    frame: false,
    transparent: true,
    hasShadow: false,
    resizable: false,
    maximizable: false,
    minimizable: false,
    fullscreenable: false,
    skipTaskbar: true,
    alwaysOnTop: true,
    acceptFirstMouse: true, // A Mac would spend the first click on activating the window.
    show: false,
    ...(platform === 'darwin' && { type: 'panel' }),
  }
}

/** Keeps a card above other windows, full-screen apps included. */
export function pinAboveOthers(window: Pick<BrowserWindow, 'setAlwaysOnTop' | 'setVisibleOnAllWorkspaces'>) {
  window.setAlwaysOnTop(true, 'floating')
  // Without the second option the app's Dock icon disappears.
  window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType: true })
}

/** A transparent window without its page is invisible and still takes clicks, so its owner must get rid of it. */
export function followPageFailure({ webContents }: BrowserWindow, onFailure: (failure: PageFailure) => void) {
  webContents.on('did-fail-load', (_event, errorCode, errorDescription, _url, isMainFrame) => {
    if (!isMainFrame || errorCode === ERR_ABORTED) return
    onFailure({ kind: 'load-failed', context: { errorCode, errorDescription } })
  })
  webContents.on('render-process-gone', (_event, { reason }) =>
    onFailure({ kind: 'renderer-gone', context: { reason } }),
  )
}

/** The top right corner of the work area. */
export function cardBounds(workArea: Rectangle, height: number): Rectangle {
  const width = Math.min(CARD_WINDOW_WIDTH, workArea.width)
  return {
    x: Math.max(workArea.x, workArea.x + workArea.width - width - CARD_WINDOW_MARGIN),
    y: workArea.y + CARD_WINDOW_MARGIN,
    width,
    height: Math.max(1, Math.min(Math.round(height), workArea.height - 2 * CARD_WINDOW_MARGIN)),
  }
}

/** The corner if it is free, else below the obstacle, else to its left. If neither fits, the corner after all. */
export function placeCard(workArea: Rectangle, height: number, obstacle: Rectangle | null): Rectangle {
  const spot = cardBounds(workArea, height)
  if (!obstacle || !overlap(spot, obstacle)) return spot
  const below = { ...spot, y: obstacle.y + obstacle.height + CARD_OBSTACLE_GAP }
  const left = { ...spot, x: obstacle.x - CARD_OBSTACLE_GAP - spot.width }
  return [below, left].find((bounds) => contains(workArea, bounds)) ?? spot
}

function overlap(a: Rectangle, b: Rectangle): boolean {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height
}

function contains(area: Rectangle, { x, y, width, height }: Rectangle): boolean {
  return x >= area.x && y >= area.y && x + width <= area.x + area.width && y + height <= area.y + area.height
}
