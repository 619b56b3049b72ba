/** Widths belong to a column's title, not to its place: columns come and go. */

export const COLUMN_KEY_ATTRIBUTE = 'data-column-key'

/** One key for each column of the first header row. The empty text for one that can't be resized. */
export function headerColumnKeys(table: HTMLTableElement): string[] {
  const keys = [...(table.tHead?.rows[0]?.cells ?? [])].flatMap((cell) => [
    cell.getAttribute(COLUMN_KEY_ATTRIBUTE) ?? '',
    ...Array.from({ length: cell.colSpan - 1 }, () => ''),
  ])
  const seen = new Set<string>()
  const repeated = new Set(keys.filter((key) => seen.size === seen.add(key).size))
  // Two columns with one title keep separate widths.
  return keys.map((key, index) => (key !== '' && repeated.has(key) ? `${key}@${index + 1}` : key))
}

/** The place of a cell's column, from 0. */
export function columnIndexOf(cell: HTMLTableCellElement): number {
  let index = 0
  for (let before = cell.previousElementSibling; before; before = before.previousElementSibling) {
    index += before instanceof HTMLTableCellElement ? before.colSpan : 1
  }
  return index
}

export function sameKeys(one: readonly string[], other: readonly string[]): boolean {
  return one.length === other.length && one.every((key, index) => key === other[index])
}
