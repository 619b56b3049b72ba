import { CHANGE_ARROW, CHANGE_WORD } from '../../contract/change-words'
import { normalised } from '../../data/datasets/dataset-cells'
import type { Direction, Valence } from '../../series/comparison/measure-polarity'

export type TableChange =
  | { readonly kind: 'none'; readonly text: string }
  | {
      readonly kind: 'change'
      readonly direction: Direction
      readonly valence: Valence
      readonly word: string
      readonly glyph: string
      /** Without a sign. */
      readonly magnitude: string
      readonly text: string
    }

export const TABLE_CHANGE_NONE: TableChange = { kind: 'none', text: '—' }

/** Reads a cell of a change column. `null` when it is no change: the cell then shows its text. */
export function tableChangeCell(value: unknown, display: string | null | undefined): TableChange | null {
  if (value === null || value === undefined || (typeof value === 'string' && value.trim() === '')) {
    return TABLE_CHANGE_NONE
  }
  if (typeof value !== 'number' || !Number.isFinite(value)) return null
  if (value === 0) return TABLE_CHANGE_NONE
  const magnitude = (display ?? '').trim().replace(/^[+\-−–]\s*/, '')
  if (!magnitude) return null
  // "0.0%" for a tiny change.
  if (!/[1-9]/.test(magnitude)) return TABLE_CHANGE_NONE
  const direction = value > 0 ? 'up' : 'down'
  return {
    kind: 'change',
    direction,
    valence: value > 0 ? 'good' : 'bad',
    word: CHANGE_WORD[direction],
    glyph: CHANGE_ARROW[direction],
    magnitude,
    text: `${CHANGE_ARROW[direction]} ${magnitude}`,
  }
}

/** Says which columns hold changes, by key or by label. */
export function tableChangeColumnNamer(
  names: readonly string[] | null | undefined,
): (key: string, label?: string) => boolean {
  const named = new Set(names?.map(normalised))
  return (key, label) => named.has(normalised(key)) || (label !== undefined && named.has(normalised(label)))
}
