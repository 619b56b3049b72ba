import { clamp } from '../../../../bridge/clamp'
import { readPreference } from '../../../shared/page-preference'

export type PaneSizes = { readonly minLeftPx: number; readonly minRightPx: number; readonly dividerPx: number }
export type PaneBounds = { readonly minRatio: number; readonly maxRatio: number }

/** The range of the left pane's ratio. In a row too narrow for both panes, minimum and maximum are equal. */
export function paneSplitBounds(rowWidth: number, { minLeftPx, minRightPx, dividerPx }: PaneSizes): PaneBounds {
  const room = rowWidth - dividerPx
  if (room < minLeftPx + minRightPx) {
    const only = (Math.max(room, 0) * minLeftPx) / (minLeftPx + minRightPx) / rowWidth
    return { minRatio: only, maxRatio: only }
  }
  return { minRatio: minLeftPx / rowWidth, maxRatio: (room - minRightPx) / rowWidth }
}

export function clampPaneRatio(ratio: number, { minRatio, maxRatio }: PaneBounds): number {
  return clamp(ratio, minRatio, maxRatio)
}

/** Keeps the middle of the divider under the pointer. */
export function ratioFromPointer(pointerX: number, rowLeft: number, rowWidth: number, dividerPx: number): number {
  return (pointerX - rowLeft - dividerPx / 2) / rowWidth
}

/** Null: nothing usable is stored. */
export function storedRatio(storageKey: string): number | null {
  const text = readPreference(storageKey, 'calls.pane_split_unreadable')
  const ratio = text !== null && /^0?\.\d+$/.test(text) ? Number(text) : 0
  return ratio > 0 ? ratio : null
}
