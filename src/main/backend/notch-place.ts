// Whether and where a surface shows at the top middle of a Mac's screen.
import type { Display, Rectangle } from 'electron'
import type { NotchChoice } from '../../bridge/settings/settings-state'

/** No system call tells whether a screen has a notch, but a notch makes the menu bar this high. */
const NOTCH_MENU_BAR_MIN = 32
/** Width by height. Screens with a notch are 16:10 plus the strip beside it. */
const NOTCH_SCREEN_RATIO = { min: 1.53, max: 1.56 }
/** Room for the largest shape with its overshoot and shadow. The rest of the window lets clicks through. */
const NOTCH_WINDOW = { width: 520, height: 340 }
const CAPSULE_GAP = 6

export type NotchScreen = Pick<Display, 'id' | 'bounds' | 'workArea' | 'internal'>
/** `notched`: over a real notch. Otherwise a capsule under the menu bar. */
export type NotchPlace = { readonly screen: NotchScreen; readonly notched: boolean }

/** `off`: this screen has no notch. `taken`: a call holds it. `wait`: a call's notch is closing. */
export type NotchStatus = 'off' | 'taken' | 'wait' | 'free'
export type NotchFollower = Readonly<Record<'onChanged' | 'onShown' | 'onLost', () => void>>
/** The side of the shared notch that meeting reminders use. */
export type ReminderNotch = {
  readonly status: () => NotchStatus
  /** False when the notch refuses. */
  readonly open: () => boolean
  readonly close: () => void
  readonly follow: (follower: NotchFollower) => () => void
}

export function notchPlaceFor(
  choice: NotchChoice,
  screens: readonly NotchScreen[],
  primaryId: number,
  platform: string,
): NotchPlace | null {
  const primary = screens.find(({ id }) => id === primaryId)
  if (choice === 'floating' || !primary) return null
  const { id, bounds, workArea, internal } = primary
  const screen = { id, bounds, workArea, internal }
  if (hasNotch(screen, platform)) return { screen, notched: true }
  return choice === 'notch' && platform === 'darwin' ? { screen, notched: false } : null
}

function hasNotch(screen: NotchScreen, platform: string): boolean {
  if (platform !== 'darwin' || !screen.internal) return false
  if (menuBarHeight(screen) > 0) return menuBarHeight(screen) >= NOTCH_MENU_BAR_MIN
  const ratio = screen.bounds.width / screen.bounds.height
  return ratio >= NOTCH_SCREEN_RATIO.min && ratio <= NOTCH_SCREEN_RATIO.max
}

export function notchBounds({ screen: { bounds, workArea }, notched }: NotchPlace): Rectangle {
  const x = bounds.x + Math.round((bounds.width - NOTCH_WINDOW.width) / 2)
  return { ...NOTCH_WINDOW, x, y: notched ? bounds.y : workArea.y + CAPSULE_GAP }
}

/** The rest of the work area doesn't count: it changes whenever the Dock does. */
export function isSamePlace(a: NotchPlace | null, b: NotchPlace | null): boolean {
  const keyOf = (place: NotchPlace | null) =>
    JSON.stringify(place && [place.notched, place.screen.id, place.screen.bounds, menuBarHeight(place.screen)])
  return keyOf(a) === keyOf(b)
}

/** 0 while the menu bar is hidden. */
function menuBarHeight({ bounds, workArea }: NotchScreen): number {
  return workArea.y - bounds.y
}
