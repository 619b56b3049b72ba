// The button classes of the notch and the clip panel.
import { cx } from '../cx'

/**
 * Leaves out size, corner radius and background, so that each button below adds its own without
 * two classes competing.
 */
const BASE = cx(
  'inline-flex shrink-0 select-none items-center justify-center transition duration-150 usable:active:scale-94',
  'outline-notch-focus unusable:cursor-not-allowed unusable:opacity-50',
)
/**
 * The height is a minimum, so a label that wraps can make the button taller.
 */
const TEXT = cx(BASE, 'min-h-8.5 gap-1.5 rounded-full px-4 font-semibold text-[0.8125rem]')

export const NOTCH_BUTTON = cx(TEXT, 'bg-notch-button text-notch-text')
export const NOTCH_PRIMARY_BUTTON = cx(TEXT, 'bg-notch-text text-notch')
export const NOTCH_RECORD_BUTTON = cx(TEXT, 'bg-notch-record text-notch')
/**
 * Built on `BASE`, since the side padding in `TEXT` would squeeze the icon.
 */
export const NOTCH_ICON_BUTTON = cx(BASE, 'size-11.5 rounded-dialog bg-notch-button text-notch-text')
export const NOTCH_DISMISS_BUTTON = cx(BASE, 'size-7 rounded-card text-notch-faint usable:hover:text-notch-text')
export const NOTCH_STOP_BUTTON = cx(BASE, 'h-11.5 w-16 rounded-dialog bg-notch-record text-notch-text')
