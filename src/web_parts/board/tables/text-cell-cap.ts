import { createContext, useContext } from 'react'

/** The usual width of a cell with words. A longer text ends in an ellipsis. */
const TABLE_TEXT_CELL_MAX_WIDTH = 'max-w-80'
/** As wide as the reader has made the column, without pushing it wider. */
const COLUMN_WIDE = 'w-0 min-w-full'

const CellUnclampedContext = createContext(false)
/** Whether the reader has sized the column of the cell around. */
export const CellUnclampedProvider = CellUnclampedContext.Provider

/** For whatever shows one line of text in a cell. */
export function useTextCellCap(): string {
  return textCellCap(useContext(CellUnclampedContext))
}

export function textCellCap(isUnclamped: boolean): string {
  return isUnclamped ? COLUMN_WIDE : TABLE_TEXT_CELL_MAX_WIDTH
}
