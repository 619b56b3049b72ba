/*
 * Lays out samples of the notch's buttons and pieces on the notch background their colours are
 * meant for. The props are fixed and the buttons have no handlers, so pressing them changes
 * nothing.
 */
import { CallIcon } from '../icons/call-icon'
import {
  NOTCH_BUTTON,
  NOTCH_DISMISS_BUTTON,
  NOTCH_ICON_BUTTON,
  NOTCH_PRIMARY_BUTTON,
  NOTCH_STOP_BUTTON,
} from './notch-buttons'
import { EndedCheck, NotchError, NotchIcon, NotchTile, RecordingDot, Wave } from './notch-pieces'

export const TITLE = 'Notch look'

export function Section() {
  // The samples take different branches: a null app falls back to the generic logo, one tile
  // carries the dot, 16 bars use the 137 ms step and 3 bars the 200 ms one, and Pause is disabled.
  return (
    <div className="flex flex-wrap items-center gap-4 rounded-dialog bg-notch p-6">
      <NotchTile size="large" app="zoom" />
      <NotchTile size="card" app={null} />
      <NotchTile size="ear" app="meet" dot />
      <RecordingDot paused />
      <Wave bars={16} />
      <Wave bars={3} paused />
      <EndedCheck />
      <button type="button" className={NOTCH_BUTTON}>
        Not now
      </button>
      <button type="button" className={NOTCH_PRIMARY_BUTTON}>
        Record
      </button>
      <button type="button" aria-label="Pause" disabled className={NOTCH_ICON_BUTTON}>
        <NotchIcon name="pause" />
      </button>
      <button type="button" aria-label="Stop" className={NOTCH_STOP_BUTTON}>
        <NotchIcon name="stop" />
      </button>
      <button type="button" aria-label="Dismiss" className={NOTCH_DISMISS_BUTTON}>
        <CallIcon name="x" className="size-4" />
      </button>
      <NotchError>Couldn't stop the recording.</NotchError>
    </div>
  )
}
