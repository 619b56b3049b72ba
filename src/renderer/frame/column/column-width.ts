import { clamp } from '../../../bridge/clamp'
import { readPreference, writePreference } from '../../shared/page-preference'

export const COLUMN_WIDTH_MIN = 200
const COLUMN_WIDTH_MAX = 400
export const COLUMN_WIDTH_DEFAULT = 272
export const COLUMN_WIDTH_STEP = 16
/** The minimum width of the page beside the column. */
const COLUMN_PAGE_MIN = 320
/** A drag below this width closes the column. */
export const COLUMN_COLLAPSE_AT = 140
export const COLUMN_STRIP_WIDTH = 68
const COLUMN_WIDTH_STORAGE_KEY = 'vemra.column.width.v1'

export function clampColumnWidth(width: number, max = COLUMN_WIDTH_MAX): number {
  if (!Number.isFinite(width)) return COLUMN_WIDTH_DEFAULT
  return Math.round(clamp(width, COLUMN_WIDTH_MIN, Math.max(max, COLUMN_WIDTH_MIN)))
}

/** The widest column that leaves the page its minimum width. `room` is null until measured. */
export function columnWidthMax(room: number | null): number {
  return room === null ? COLUMN_WIDTH_MAX : clampColumnWidth(room - COLUMN_PAGE_MIN)
}

export function parseColumnWidth(text: string | null): number | null {
  return text !== null && /^\d{1,4}(\.\d+)?$/.test(text.trim()) ? clampColumnWidth(Number(text)) : null
}

export function storedColumnWidth(): number {
  return parseColumnWidth(readPreference(COLUMN_WIDTH_STORAGE_KEY, 'column.width_unreadable')) ?? COLUMN_WIDTH_DEFAULT
}

export function keepColumnWidth(width: number) {
  writePreference(COLUMN_WIDTH_STORAGE_KEY, String(width), 'column.width_not_kept')
}

export function resetColumnWidth() {
  writePreference(COLUMN_WIDTH_STORAGE_KEY, null, 'column.width_not_reset')
}
