import { normalised } from '../data/datasets/dataset-cells'

export type NamedColumn = { readonly key: string; readonly label?: string | undefined }

/** What a table's rows are sorted, divided and totalled by. */
export type TableShapeColumn<Row> = NamedColumn & {
  /** As it is, not as it is shown. */
  readonly value: (row: Row) => unknown
  readonly numeric?: boolean
  /** As a file declares it. Otherwise the column's key says whether it holds rates. */
  readonly isRate?: boolean
  /** Of a column of money that is in one of its own. */
  readonly currency?: string | undefined
}

/**
 * The column that a board names, by its key before its label. A payload's "total_value" is the column "totalValue", too.
 */
export function tableSortColumnIndex(name: string | null | undefined, columns: readonly NamedColumn[]): number | null {
  const wanted = normalised(name ?? '')
  if (!wanted) return null
  const byKey = columns.findIndex(({ key }) => normalised(key) === wanted)
  const byLabel = columns.findIndex(({ label }) => label !== undefined && normalised(label) === wanted)
  const byLetters = columns.findIndex(({ key }) => lettersOf(key) === lettersOf(wanted))
  return [byKey, byLabel, byLetters].find((index) => index >= 0) ?? null
}

function lettersOf(name: string): string {
  return name.replaceAll('_', '').toLowerCase()
}

export function tableColumnNamed<Column extends NamedColumn>(
  name: string | null | undefined,
  columns: readonly Column[],
): Column | null {
  const index = tableSortColumnIndex(name, columns)
  return index === null ? null : (columns[index] ?? null)
}
