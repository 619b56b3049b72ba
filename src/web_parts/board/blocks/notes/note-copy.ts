/*
 * Holds the sentences a weekly note shows while it loads, is saved or is refused, and the length
 * limit they quote. Refusals and the week's label come from functions, as they depend on the
 * viewer or the date.
 */
import type { BoardRefusal } from '../../contract/board-context'
import { shortUtcMonthDay } from '../../series/weeks/calendar-days'

/**
 * The editor's textarea and the sentence for a full note both take this number, so they change
 * together.
 */
export const A2UI_NOTE_MAX_LENGTH = 10_000

export const A2UI_NOTES_LOADING = 'Loading this note…'
export const A2UI_NOTES_LOAD_FAILED = 'Couldn’t load this note.'
export const A2UI_NOTES_READ_ONLY = 'Only people who can edit this dashboard can change its notes.'
export const A2UI_NOTES_SAVED = 'Saved'
/** The answer can be lost after the note was saved. Saving it twice changes nothing. */
export const A2UI_NOTES_SAVE_FAILED = 'This note may not have been saved. Your text is still here: save it again.'
export const A2UI_NOTES_BOARD_GONE = 'This dashboard no longer exists, so its notes can’t be changed.'
export const A2UI_NOTES_PREVIEW_HINT = 'Notes can be written once this board is saved.'
export const A2UI_NOTES_EMPTY = 'No note for this week.'
/**
 * The fixed locale makes this "10,000" whatever language the browser uses.
 */
export const A2UI_NOTES_FULL = `A note holds up to ${A2UI_NOTE_MAX_LENGTH.toLocaleString('en-US')} characters.`

function a2uiNotesSaveForbidden(viewerIsGuest: boolean): string {
  return viewerIsGuest
    ? 'Guests can’t change this dashboard’s notes.'
    : 'You can no longer change this dashboard’s notes.'
}

export function a2uiNotesRefused(refusal: BoardRefusal, viewerIsGuest: boolean): string {
  // A board that is gone reads the same to everyone; only the other refusal tells guests from
  // members.
  return refusal === 'gone' ? A2UI_NOTES_BOARD_GONE : a2uiNotesSaveForbidden(viewerIsGuest)
}

export function a2uiNotesWeekLabel(weekStart: string): string {
  return `Note for the week of ${shortUtcMonthDay(weekStart)}`
}
