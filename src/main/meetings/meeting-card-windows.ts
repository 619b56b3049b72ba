import type { BrowserWindow, BrowserWindowConstructorOptions, Rectangle } from 'electron'
import { CARD_START_HEIGHT, cardBounds, cardWindowOptions, pinAboveOthers, placeCard } from '../backend/card-window'
import type { OpenCard } from './reminder-surfaces'

const MEETING_CARD_HASH = 'meeting-card'
/** Chromium's code for a load that was cancelled, as by closing the window. */
const ERR_ABORTED = -3

type Deps = {
  readonly createWindow: (options: BrowserWindowConstructorOptions, hash: string) => BrowserWindow
  readonly primaryWorkArea: () => Rectangle
  /** The floating recording window, which a card must not cover. */
  readonly floatingWindow: () => Rectangle | null
  readonly onFloatingWindowChanged: (listener: () => void) => () => void
  readonly platform: string
}

/** Opens a card's window at the top right of the primary screen, and keeps it as tall as its card. */
export function meetingCardWindows(deps: Deps): OpenCard {
  const { createWindow, primaryWorkArea, floatingWindow, onFloatingWindowChanged, platform } = deps

  /** The spot is chosen for at least the start height, so that a card doesn't jump aside when its page has measured it. */
  function boundsAt(height: number): Rectangle {
    const workArea = primaryWorkArea()
    const spot = placeCard(workArea, Math.max(height, CARD_START_HEIGHT), floatingWindow())
    return { ...spot, height: cardBounds(workArea, height).height }
  }

  return ({ onShown, onFailed, onClosed }) => {
    let wantedHeight = CARD_START_HEIGHT
    const window = createWindow({ ...boundsAt(wantedHeight), ...cardWindowOptions(platform) }, MEETING_CARD_HASH)
    const whileOpen = (run: () => void) => () => void (window.isDestroyed() || run())
    const place = whileOpen(() => window.setBounds(boundsAt(wantedHeight)))
    const stopFollowing = onFloatingWindowChanged(place)

    pinAboveOthers(window)
    window.once('ready-to-show', () => {
      window.showInactive() // The person may be typing elsewhere.
      onShown()
    })
    window.webContents.on('did-fail-load', (_event, code, _description, _url, isMainFrame) => {
      if (isMainFrame && code !== ERR_ABORTED) onFailed('load-failed')
    })
    window.webContents.on('render-process-gone', () => onFailed('renderer-gone'))
    window.on('closed', () => {
      stopFollowing()
      onClosed()
    })

    return {
      fitHeight(height) {
        wantedHeight = height
        place()
      },
      close: whileOpen(() => window.close()),
      destroy: whileOpen(() => window.destroy()),
    }
  }
}
