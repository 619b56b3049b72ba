// What the list view keeps on this computer, apart from the saved view that everybody shares.

import { clamp } from '../../../bridge/clamp'
import type { ColumnWidths } from './list-layout'
import { type PlacePreference, usePlacePreference } from './use-place-preference'

export const PROGRESS_MODES = ['off', 'percent', 'fraction'] as const
export type ProgressMode = (typeof PROGRESS_MODES)[number]
export type ProgressChoice = { readonly mode: ProgressMode; readonly onMode: (mode: ProgressMode) => void }

const COLUMN_KEY_MAX = 200
const COLUMNS_MAX = 100
const WIDTH_MIN_PX = 72
const WIDTH_MAX_PX = 600

const COLUMN_WIDTHS: PlacePreference<ColumnWidths> = { name: 'column_widths', read: readColumnWidths }
const PROGRESS_MODE: PlacePreference<ProgressMode> = {
  name: 'progress_mode',
  // A stored value that is no longer or never was a mode reads as null.
  read: (stored) => PROGRESS_MODES.find((mode) => mode === stored) ?? null,
}

export function useColumnWidths(userId: string, place: string) {
  const [widths, change] = usePlacePreference(COLUMN_WIDTHS, userId, place)
  function resize(key: string, wantedWidth: number) {
    const width = clampWidth(wantedWidth)
    // An unchanged width gives back the same object, as when a drag goes on below the minimum: 60
    // and then 50 both come to 72.
    change((now) => (now && now[key] === width ? now : { ...now, [key]: width }))
  }
  return { widths, resize }
}

export function useListProgressMode(userId: string, place: string): ProgressChoice {
  // A place without a stored mode shows no progress.
  const [mode = 'off', change] = usePlacePreference(PROGRESS_MODE, userId, place)
  return { mode, onMode: (next) => change(() => next) }
}

/**
 * Stored data may have any shape, so each entry is checked, and null stands for nothing usable.
 */
function readColumnWidths(stored: unknown): ColumnWidths | null {
  if (typeof stored !== 'object' || stored === null) return null
  // The check comes before the cut, so that bad entries don't use up the hundred.
  // `Number.isFinite` converts nothing, so even the string '120' is dropped.
  const widths = Object.entries(stored)
    .filter(([key, width]) => key !== '' && key.length <= COLUMN_KEY_MAX && Number.isFinite(width))
    .slice(0, COLUMNS_MAX)
    .map(([key, width]) => [key, clampWidth(width)])
  return widths.length > 0 ? Object.fromEntries(widths) : null
}

function clampWidth(width: number): number {
  // Both limits are whole numbers, so rounding can't leave the range: 599.7 becomes 600.
  return Math.round(clamp(width, WIDTH_MIN_PX, WIDTH_MAX_PX))
}
