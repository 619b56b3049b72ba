// The three windows that go with a call: the offer card, the full window and the pill.
import type { BrowserWindow, Point, Rectangle } from 'electron'
import { clampPillWidth, RESTING_PILL_WIDTH } from '../../bridge/recorder/pill-size'
import {
  CARD_START_HEIGHT,
  type CreateWindow,
  cardBounds,
  cardWindowOptions,
  followPageFailure,
  pinAboveOthers,
} from '../backend/card-window'
import type { Log } from '../backend/logger'
import { type PillAnchor, placePill } from './place-pill'

const SIZE = { width: 360, height: 480 }
const MARGIN = 16
/** On a scaled screen a window can end up this far from where it was put. */
const ROUNDING_PX = 2

type Deps = {
  readonly createWindow: CreateWindow
  readonly primaryWorkArea: () => Rectangle
  readonly platform: string
  /** The window opened, closed, moved or changed its size. */
  readonly onChanged: () => void
}

export function offerWindow({ createWindow, primaryWorkArea, platform, onChanged, log }: Deps & { log: Log }) {
  const slot = windowSlot(onChanged, () => {
    const bounds = cardBounds(primaryWorkArea(), CARD_START_HEIGHT)
    const window = createWindow({ ...bounds, ...cardWindowOptions(platform) }, 'offer')
    followPageFailure(window, (failure) => {
      if (failure.kind === 'load-failed') log.error('floating.offer_load_failed', failure.context)
      else log.error('floating.offer_renderer_gone', failure.context)
      window.destroy()
    })
    return window
  })
  return {
    open() {
      if (!slot.isOpen()) slot.reveal(false)
    },
    close: slot.close,
    bounds: slot.bounds,
    fitHeight: (height: number) => slot.setBounds(cardBounds(primaryWorkArea(), height)),
  }
}

export function fullWindow({ createWindow, primaryWorkArea, onChanged }: Deps) {
  return windowSlot(onChanged, () => {
    const area = primaryWorkArea()
    return createWindow(
      {
        ...SIZE,
        x: area.x + area.width - SIZE.width - MARGIN,
        y: area.y + MARGIN,
        minWidth: 300,
        minHeight: 280,
        title: 'Vemra',
        alwaysOnTop: true,
        maximizable: false,
        fullscreenable: false,
        show: false,
      },
      'floating',
    )
  })
}

/** It stays where the person drags it, also after it was closed and opened again, until `forgetPlace`. */
export function pillWindow(deps: Deps & { readonly workAreas: () => readonly Rectangle[] }) {
  const { createWindow, primaryWorkArea, workAreas, platform, onChanged } = deps
  let anchor: PillAnchor | null = null
  let width = RESTING_PILL_WIDTH
  let lastPlaced: Rectangle | null = null

  const slot = windowSlot(onChanged, () => {
    width = RESTING_PILL_WIDTH
    const window = createWindow({ ...nextBounds(), ...cardWindowOptions(platform) }, 'pill')
    window.on('close', followDrag)
    return window
  })

  function nextBounds(): Rectangle {
    lastPlaced = placePill(anchor, width, workAreas(), primaryWorkArea())
    return lastPlaced
  }

  function followDrag() {
    const bounds = slot.bounds()
    if (!bounds || !lastPlaced) return
    const distance = Math.max(Math.abs(bounds.x - lastPlaced.x), Math.abs(bounds.y - lastPlaced.y))
    if (distance > ROUNDING_PX) anchor = { right: bounds.x + bounds.width, top: bounds.y }
  }

  return {
    ...slot,
    close() {
      followDrag()
      return slot.close()
    },
    fit(capsuleWidth: number) {
      followDrag()
      width = clampPillWidth(capsuleWidth)
      slot.setBounds(nextBounds())
    },
    forgetPlace() {
      anchor = null
      slot.setBounds(nextBounds())
    },
    contains({ x, y }: Point): boolean {
      const bounds = slot.bounds()
      return !!bounds && x >= bounds.x && x < bounds.x + bounds.width && y >= bounds.y && y < bounds.y + bounds.height
    },
  }
}

/** Holds at most one window. A window counts as gone from the moment it is asked to close. */
function windowSlot(onChanged: () => void, create: () => BrowserWindow) {
  let current: { readonly window: BrowserWindow; isReady: boolean; focus: boolean } | null = null

  function open(focus: boolean) {
    const window = create()
    const opened = { window, isReady: false, focus }
    current = opened
    pinAboveOthers(window)
    window.once('ready-to-show', () => {
      opened.isReady = true
      if (current === opened) reveal(opened.focus)
    })
    window.on('move', onChanged).on('resize', onChanged)
    window.on('closed', () => {
      if (current === opened) current = null
      onChanged()
    })
    onChanged()
  }

  /** Opens the window if need be, and shows it as soon as its page is ready. */
  function reveal(focus: boolean) {
    if (!current) open(focus)
    else if (!current.isReady) current.focus ||= focus
    else {
      // On Windows, this also restores a minimised window. `restore` would take the focus.
      if (!focus) current.window.showInactive()
      if (current.window.isMinimized()) current.window.restore()
      if (focus) current.window.show()
    }
  }

  return {
    reveal,
    /** True when it was open. */
    close(): boolean {
      const window = current?.window
      current = null
      window?.close()
      return window !== undefined
    },
    isOpen: () => current !== null,
    bounds: (): Rectangle | null => (current && !current.window.isDestroyed() ? current.window.getBounds() : null),
    setBounds: (bounds: Rectangle) => current?.window.setBounds(bounds),
  }
}
