import type { Log } from '../backend/logger'
import type { NotchPlace } from '../backend/notch-place'
import { surfaceChoice } from '../backend/surface-choice'

/** What the drawn window, the native helper and the choice between them all offer. */
export type NotchSurface = {
  /** Shows it at the place, or moves it there. */
  readonly open: (place: NotchPlace) => void
  /** True when it was open. */
  readonly close: () => boolean
  /** Closes it once its shape has folded back. */
  readonly closeWhenAtRest: () => void
  /** The page reports that its shape has folded back. */
  readonly atRest: () => void
  readonly isOpen: () => boolean
  /** Whether it takes the pointer, or lets clicks through. */
  readonly setInteractive: (interactive: boolean) => void
  readonly onShown: (listener: () => void) => void
  /** It went away by itself. */
  readonly onGone: (listener: () => void) => void
}

type Native = NotchSurface & {
  readonly failed: () => boolean
  readonly onFailed: (listener: (failure: string) => void) => void
}
type Deps = {
  readonly native: Native | null
  readonly drawn: NotchSurface
  readonly assistiveTech: () => boolean
  readonly onAssistiveTechChanged: (listener: () => void) => void
  readonly log: Log
}

/** The native helper while it works, else the drawn window. A screen reader also gets the window, which it can read. */
export function notchSurface({ native, drawn, assistiveTech, onAssistiveTechChanged, log }: Deps): NotchSurface {
  const surfaces = native ? [native, drawn] : [drawn]
  let place: NotchPlace | null = null
  const { current, lookAgain } = surfaceChoice<NotchSurface>({
    wanted: () => (native && !native.failed() && !assistiveTech() ? native : drawn),
    onSwitch(left, next, reason) {
      log.info('notch_native.switched', { to: next === native ? 'native' : 'window', reason, wasOpen: place !== null })
      if (!place) return
      if (left === drawn || !native?.failed()) left.close()
      if (reason !== 'open') next.open(place)
    },
  })

  function fromSurfaceInUse(event: 'onShown' | 'onGone', listener: () => void) {
    for (const surface of surfaces) surface[event](() => surface === current() && listener())
  }

  native?.onFailed((failure) => {
    log.warn('notch_native.fell_back', { failure, wasOpen: place !== null })
    lookAgain('failed')
  })
  onAssistiveTechChanged(() => lookAgain('assistive-tech'))
  fromSurfaceInUse('onGone', () => {
    place = null // Or a later switch would open a notch that nobody owns.
  })

  return {
    open(next) {
      lookAgain('open')
      place = next
      current().open(next)
    },
    close() {
      place = null
      return current().close()
    },
    closeWhenAtRest() {
      place = null
      current().closeWhenAtRest()
    },
    atRest: () => current().atRest(),
    isOpen: () => current().isOpen(),
    setInteractive: (interactive) => current().setInteractive(interactive),
    onShown: (listener) => fromSurfaceInUse('onShown', listener),
    onGone: (listener) => fromSurfaceInUse('onGone', listener),
  }
}
