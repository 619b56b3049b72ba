import type { ComponentProps, ReactNode } from 'react'
import { mediumUtcDay } from '../../../../renderer/shared/dates/utc-day'
import { DatasetFullNoteCell } from '../../charts/card/dataset-marks'
import { monthLabel } from '../../contract/board-days'
import { formatDatasetNumber } from '../../contract/figure-format'
import { keptMarkerWord } from '../../data/datasets/dataset-cells'
import type { DatasetCell, DatasetColumn, DatasetRow } from '../../data/datasets/tabular-dataset'
import { keyLabel } from '../../data/labels/field-label'
import { isBadgeColumn, statusChip, unknownLabelFor } from '../../tables/status-cells'
import { EmptyCell } from '../../tables/table-cells'
import { useTextCellCap } from '../../tables/text-cell-cap'

/** A longer text in a status column is no status. */
const DATASET_STATUS_CHIP_MAX_CHARS = 24

/** What a cell shows. `namesRows` is whether its column says what the rows are. */
export function formatDatasetCell(
  cell: DatasetCell,
  column: DatasetColumn,
  namesRows: boolean,
  keptWord: string | null,
  fullText: string | null,
): ReactNode {
  if (cell === null && keptWord) return <span className="text-muted italic">{keptWord}</span>
  const unknown = unknownLabelFor(cell, namesRows)
  if (unknown) return unknown
  if (cell === null) return <EmptyCell />
  if (typeof cell === 'number') return formatDatasetNumber(cell, column.format, column.currency)
  if (fullText) {
    return <CappedFullNoteCell label={personHeaderLabel(column.label)} shortText={cell} fullText={fullText} />
  }
  const isStatus = cell.length <= DATASET_STATUS_CHIP_MAX_CHARS && isBadgeColumn(column.key, column.label)
  return (isStatus && statusChip(cell)) || tableTextCell(cell, column)
}

function CappedFullNoteCell(note: ComponentProps<typeof DatasetFullNoteCell>) {
  return (
    <div className={useTextCellCap()}>
      <DatasetFullNoteCell {...note} />
    </div>
  )
}

/** The same as plain text. Nothing for an empty cell. */
export function datasetCellText(row: DatasetRow, column: DatasetColumn, namesRows: boolean): string | null {
  const cell = row[column.key] ?? null
  const word = cell === null ? keptMarkerWord(row, column.key) : null
  const unknown = word ?? unknownLabelFor(cell, namesRows)
  if (unknown || cell === null) return unknown
  return typeof cell === 'number'
    ? formatDatasetNumber(cell, column.format, column.currency)
    : tableTextCell(cell, column)
}

/** A header that is a key reads as words: "net_sales" is "Net sales". */
export function personHeaderLabel(label: string): string {
  return keyLabel(label.trim(), 'person') ?? label
}

/** "Mar 5, 2026" and "March 2026" in a column of dates. */
function tableTextCell(text: string, { type }: DatasetColumn): string {
  return type === 'date' ? (mediumUtcDay(text) ?? monthLabel(text)) : text
}
