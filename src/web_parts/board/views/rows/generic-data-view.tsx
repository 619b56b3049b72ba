/*
 * Draws rows of unknown shape as a table, choosing columns and working out from the cells how each
 * should look. `GenericDataView` finds the rows, `tableLayout` turns them into columns, and
 * `RowsTableCard` does the sorting and drawing. Other sources fall back to it through
 * `UnreadPayloadView` when their own reader fails but rows can still be found.
 */
import { useMemo } from 'react'
import { ChartCaption, TitledNoteCard } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { formatMetricValue, NO_FIGURE } from '../../contract/figure-format'
import { numericStringValue } from '../../contract/numeric-string-value'
import { fieldLabel } from '../../data/labels/field-label'
import { noSingleFigureNote } from '../../data/registry/source-measures'
import { sourceLabelOrId } from '../../data/sources/source-labels'
import { stripeColumnsWithAccount } from '../../data/stripe/stripe-source'
import { findRows, type GenericRow, payloadRows, pickColumns, renderCell } from '../../data/tables/generic-rows'
import { columnNamesRows } from '../../tables/column-names-rows'
import { isBadgeColumn } from '../../tables/status-cells'
import type { TableShapeColumn } from '../../tables/table-column-names'
import { DataNote } from '../data-note'
import { FigureCard } from '../figure-card'
import type { SourceViewProps } from '../source-view-props'
import {
  EMPTY_TEXT,
  formatIdCell,
  genericCellText,
  isIdentifierColumn,
  isoDateCellText,
  mostFractionDigits,
  rowUrl,
  TableCell,
} from './generic-cells'
import { type RowsColumn, RowsTableCard } from './rows-table-card'

const MAX_COLUMNS = 6

/** The rows of a source that has no view of its own. */
export function GenericDataView(props: SourceViewProps) {
  const { title, kind, source, data, columns: asked } = props
  const rows = useMemo(() => payloadRows(data), [data])
  // Memoized along with `rows` because `RowsTableCard` needs stable rows and columns, or it would
  // redo its own memoized work on each render.
  const layout = useMemo(() => (rows ? tableLayout(rows, source, asked) : null), [rows, source, asked])
  // Rows alone don't say which number is meant, so a metric card gets a note instead of a guess.
  // Without rows it gets the empty figure.
  if (kind === 'metric') {
    return rows ? <NoFigureMetricView title={title} source={source} /> : <FigureCard title={title} figure={NO_FIGURE} />
  }
  if (!rows || !layout) return <TitledNoteCard title={title}>No data.</TitledNoteCard>
  // There are rows but no column to show, so their count is all that is said.
  if (layout.columns.length === 0) {
    return (
      <ChatCard>
        <div className="p-4">
          <CardTitle>{title}</CardTitle>
          <ChartCaption>{formatMetricValue(rows.length)} item(s).</ChartCaption>
        </div>
      </ChatCard>
    )
  }
  const { colorScale, changeColumns, shape, totals } = props
  const table = { title, colorScale, changeColumns, shape, totals, rows, ...layout }
  return <RowsTableCard {...table} readerSorts emptyText="No data." />
}

/** For a figure card over a source that only has rows. */
export function NoFigureMetricView({ title, source }: { readonly title: string; readonly source: string }) {
  return <TitledNoteCard title={title}>{noSingleFigureNote(sourceLabelOrId(source))}</TitledNoteCard>
}

/** A payload that isn't what its source sends. Its rows can still be read. */
export function UnreadPayloadView(props: SourceViewProps) {
  const { kind, title, source, data } = props
  // A metric never takes this way, as rows would only lead it to the note that there is no single
  // figure.
  if (kind !== 'metric' && findRows(data)) return <GenericDataView {...props} />
  return <DataNote title={title} message={`${sourceLabelOrId(source)}: these figures couldn’t be read.`} />
}

type Layout = {
  readonly columns: readonly RowsColumn<GenericRow>[]
  readonly hiddenColumns: readonly TableShapeColumn<GenericRow>[]
}

function tableLayout(rows: readonly GenericRow[], source: string, asked: readonly string[] | undefined): Layout {
  const keys = pickColumns(rows, askedColumns(source, asked), MAX_COLUMNS)
  const [first] = keys
  // Judged once over all the rows, since `genericCellText` needs it to word an unknown value in
  // the first column.
  const firstNamesRows = first !== undefined && columnNamesRows(rows.map((row) => row[first]))
  return {
    columns: keys.map((key, place) => genericColumn(rows, key, place, firstNamesRows)),
    hiddenColumns: recordShapeColumns(rows[0], keys),
  }
}

/** An account or an issue's key stands first: without it, nobody could tell the rows apart. */
function askedColumns(source: string, asked: readonly string[] | undefined): readonly string[] | undefined {
  // Jira issues with no columns asked for go this way too.
  if (source !== 'jira.issues' || !asked?.length) return stripeColumnsWithAccount(source, asked)
  // Asking for ['summary', 'key'] gives ['key', 'summary']: the key moves to the front and isn't
  // repeated.
  return ['key', ...asked.filter((column) => column !== 'key')]
}

function genericColumn(
  rows: readonly GenericRow[],
  key: string,
  place: number,
  firstNamesRows: boolean,
): RowsColumn<GenericRow> {
  // Only a row's own fields count, so a key such as "constructor" can't bring up something
  // inherited.
  const cellOf = (row: GenericRow) => (Object.hasOwn(row, key) ? row[key] : null)
  // Identifiers and badges are ruled out first, because an order number made of digits would
  // otherwise be formatted as an amount.
  const numeric = !isIdentifierColumn(key) && !isBadgeColumn(key) && holdsNumbers(rows.map(cellOf))
  const digits = numeric ? mostFractionDigits(rows.map((row) => renderCell(cellOf(row)))) : undefined
  const textOf = (row: GenericRow) => genericCellText(cellOf(row), key, place, numeric, firstNamesRows, digits)
  return {
    key,
    label: fieldLabel(key),
    numeric,
    // Sorting and shading get the text before it is formatted or shortened, while `text` gives
    // what the reader sees.
    value(row) {
      const text = renderCell(cellOf(row))
      return text === EMPTY_TEXT ? null : text
    },
    text(row) {
      const text = textOf(row)
      return text === EMPTY_TEXT ? null : text
    },
    content(row) {
      const raw = renderCell(cellOf(row))
      const { shown, whole } = formatIdCell(key, raw)
      // The tip holds what the cell leaves out: the whole id where it was shortened, or the date
      // as it was written where it is shown in another form.
      const title = whole ?? (isoDateCellText(shown) ? raw : null)
      return <TableCell column={key} text={textOf(row)} href={place === 0 ? rowUrl(row) : null} title={title} />
    },
  }
}

function holdsNumbers(cells: readonly unknown[]): boolean {
  const filled = cells.map(renderCell).filter((text) => text !== EMPTY_TEXT && text !== '')
  // The length check matters because `every` is true for an empty list, which would make a column
  // of empty cells numeric.
  return filled.length > 0 && filled.every((text) => numericStringValue(text) !== null)
}

/** A table can be sorted by what it doesn't show. */
function recordShapeColumns(row: GenericRow | undefined, shown: readonly string[]): TableShapeColumn<GenericRow>[] {
  // The field names come from the first row alone, and those already shown are left out so that no
  // column is offered twice.
  const hidden = Object.keys(row ?? {}).filter((key) => !shown.includes(key))
  return hidden.map((key) => ({ key, label: fieldLabel(key), value: (each) => each[key] ?? null }))
}
