import { numericStringValue } from '../contract/numeric-string-value'

/** Whether a column says what its rows are, rather than holding figures. */
export function columnNamesRows(cells: readonly unknown[]): boolean {
  const present = cells.filter((cell) => cell !== null && cell !== undefined)
  const filled = present.filter((cell) => typeof cell !== 'string' || cell.trim() !== '')
  const hasText = filled.some((cell) => typeof cell !== 'number' && numericStringValue(String(cell)) === null)
  return present.length > 0 && (hasText || filled.length === 0)
}
