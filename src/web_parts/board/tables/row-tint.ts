import { type BadgeTone, badgeTone } from '../data/tables/badge-tone'
import { isBadgeColumn } from './status-cells'
import { type NamedColumn, tableColumnNamed } from './table-column-names'

/** Every row in the colour of what it shows in one column, as a status. */

export type TableTintColumn<Row> = NamedColumn & {
  /** What a row shows in the column. */
  readonly text: (row: Row) => string | null | undefined
  /** The board may show the column as changes. */
  readonly changes?: boolean
  /** What a value means, for a status whose words don't say it. */
  readonly toneOf?: ToneOf | undefined
}

export type ToneOf = (text: string) => BadgeTone | null

type TintPalette = {
  readonly classNameFor: (text: string | null | undefined) => string | null
  /** The most common value first. */
  readonly legend: readonly { readonly value: string; readonly className: string }[]
  readonly othersUncoloured: boolean
}

export type TableRowTint<Row> =
  | { readonly kind: 'missing' | 'change' | 'empty'; readonly column: string }
  | ({
      readonly kind: 'tinted'
      readonly columnLabel: string
      readonly classNameOf: (row: Row) => string | null
    } & Pick<TintPalette, 'legend' | 'othersUncoloured'>)

/** In rank order. Their opacities make them equally strong. Those that look like a status come last. */
const TABLE_ROW_TINT_CLASSES = [
  '[--vemra-row-tint:rgb(var(--chart-series-0)/0.26)]',
  '[--vemra-row-tint:rgb(var(--chart-series-4)/0.24)]',
  '[--vemra-row-tint:rgb(var(--chart-series-5)/0.16)]',
  '[--vemra-row-tint:rgb(var(--chart-series-2)/0.21)]',
  '[--vemra-row-tint:rgb(var(--chart-series-3)/0.28)]',
  '[--vemra-row-tint:rgb(var(--chart-series-1)/0.14)]',
  '[--vemra-row-tint:rgb(var(--chart-series-7)/0.22)]',
  '[--vemra-row-tint:rgb(var(--chart-series-9)/0.27)]',
] as const
/** For values that mean something. They are the same on every board, whatever its palette. */
const STATUS_TINT_CLASSES: Readonly<Record<BadgeTone, string>> = {
  green: '[--vemra-row-tint:oklch(from_var(--t-green)_0.65_0.08_h/0.18)]',
  amber: '[--vemra-row-tint:oklch(from_var(--t-amber)_0.7_0.14_h/0.18)]',
  red: '[--vemra-row-tint:oklch(from_var(--t-red)_0.65_0.17_h/0.15)]',
  zinc: '[--vemra-row-tint:oklch(from_var(--t-gray)_0.55_0_h/0.12)]',
}
/** A picture of one colour, so that the background of a hovered row stays under it. */
export const TABLE_ROW_TINT_PAINT_CLASS = 'bg-[linear-gradient(var(--vemra-row-tint),var(--vemra-row-tint))]'

/** Up to this many values, each has a colour. */
const TABLE_ROW_TINT_ALL_LIMIT = 8
/** Of more values, only the most common ones have one. */
const TABLE_ROW_TINT_CAPPED_COUNT = 5

/** Nothing when no tint is asked for. */
export function resolveTableRowTint<Row>(
  rowTintBy: string | undefined,
  rows: readonly Row[],
  columns: readonly TableTintColumn<Row>[],
  namedInChangeColumns: (key: string, label?: string) => boolean,
): TableRowTint<Row> | null {
  const asked = rowTintBy?.trim()
  if (!asked) return null
  const column = tableRowTintColumn(asked, columns)
  if (!column) return { kind: 'missing', column: asked }
  const { key, label, text, changes, toneOf = isBadgeColumn(key, label) ? badgeTone : undefined } = column
  const columnLabel = label ?? key
  if (changes && namedInChangeColumns(key, label)) return { kind: 'change', column: columnLabel }
  const { classNameFor, legend, othersUncoloured } = tableRowTintPalette(rows.map(text), toneOf)
  if (legend.length === 0) return { kind: 'empty', column: columnLabel }
  return { kind: 'tinted', columnLabel, classNameOf: (row) => classNameFor(text(row)), legend, othersUncoloured }
}

function tableRowTintColumn<Row>(
  rowTintBy: string,
  columns: readonly TableTintColumn<Row>[],
): TableTintColumn<Row> | null {
  return tableColumnNamed(rowTintBy, columns)
}

/**
 * The colours go to the most common values. Of equally common ones, to the first that is met. A status has the colour of
 * what it means, unless a more common one has it.
 */
export function tableRowTintPalette(
  texts: readonly (string | null | undefined)[],
  toneOf: ToneOf = () => null,
): TintPalette {
  const counts = new Map<string, number>()
  for (const text of texts) {
    const value = tableRowTintText(text)
    if (value !== null) counts.set(value, (counts.get(value) ?? 0) + 1)
  }
  const ranked = [...counts].sort(([, one], [, other]) => other - one)
  const othersUncoloured = ranked.length > TABLE_ROW_TINT_ALL_LIMIT
  const coloured = othersUncoloured ? ranked.slice(0, TABLE_ROW_TINT_CAPPED_COUNT) : ranked
  const unused: string[] = [...TABLE_ROW_TINT_CLASSES]
  const shownTones = new Set<BadgeTone>()
  const legend = coloured.flatMap(([value]) => {
    const tone = toneOf(value)
    const isShown = tone !== null && shownTones.has(tone)
    if (tone) shownTones.add(tone)
    const className = tone && !isShown ? STATUS_TINT_CLASSES[tone] : unused.shift()
    return className ? [{ value, className }] : []
  })
  const classNames = new Map(legend.map(({ value, className }) => [value, className]))
  return {
    classNameFor: (text) => classNames.get(tableRowTintText(text) ?? '') ?? null,
    legend,
    othersUncoloured,
  }
}

/** Nothing for an empty cell. */
function tableRowTintText(text: string | null | undefined): string | null {
  const value = text?.trim()
  return value && value !== '—' ? value : null
}
