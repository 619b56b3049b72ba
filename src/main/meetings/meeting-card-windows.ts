import type { Rectangle } from 'electron'
import {
  CARD_START_HEIGHT,
  type CreateWindow,
  cardBounds,
  cardWindowOptions,
  followPageFailure,
  pinAboveOthers,
  placeCard,
} from '../backend/card-window'
import type { OpenCard } from './reminder-surfaces'

const MEETING_CARD_HASH = 'meeting-card'

type Deps = {
  readonly createWindow: CreateWindow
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
    followPageFailure(window, ({ kind }) => onFailed(kind))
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
