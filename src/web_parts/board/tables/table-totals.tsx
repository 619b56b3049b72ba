/*
 * Renders the row of totals under a table, and the notes that explain a missing total or a rate
 * that can't be divided. Foot and notes work as a pair: a dash in the foot points to its note by
 * an id that both build from the same prefix and column key. They therefore need the same columns,
 * entries and prefix. Column totals are formatted here, while totals of rates arrive as finished
 * text.
 */
import { type ReactNode, useId } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { ChartCaption } from '../charts/card/card-notes'
import { digitsOfComputed, formatDatasetNumber, formatMetricValue, formatMoneyMetric } from '../contract/figure-format'
import type { ColumnTotal } from '../data/totals/column-total'
import { type TableRateTotal, type TableTotalEntry, wholeUnits } from './resolve-table-totals'
import { TABLE_CELL } from './table-cells'
import { type ResolvedTableRate, tableRatesNote } from './table-rates'

export type TableTotalsColumn = { readonly key: string; readonly label: string; readonly numeric: boolean }

/**
 * Shared by the foot and the notes, which should be given the same values so that each dash finds
 * its note.
 */
type TotalsProps = {
  /** Those of the table, then those of its rates. */
  readonly columns: readonly TableTotalsColumn[]
  readonly entries: readonly TableTotalEntry[]
  readonly rateTotals?: readonly TableRateTotal[]
  /** From `useTableTotalsIdPrefix`. */
  readonly idPrefix: string
}

const NO_RATE_TOTALS: readonly TableRateTotal[] = []

/** Ties a missing total to its reason, also when a page has several tables. */
export function useTableTotalsIdPrefix(): string {
  // `useId` differs for each component that calls it, so call this once per table and hand the
  // result to both the foot and the notes.
  return `totals-${useId()}`
}

export function TableTotalsFoot({
  columns,
  entries,
  rateTotals = NO_RATE_TOTALS,
  idPrefix,
  ofAllRows = false,
}: TotalsProps & { /** The table shows a part of them. */ readonly ofAllRows?: boolean }) {
  // Looked up by column key, so of two entries for one column the later one counts.
  const totals = new Map(entries.map(({ column, outcome }) => [column, outcome]))
  const rates = new Map(rateTotals.map(({ column, outcome }) => [column, outcome]))
  // A declined total counts as well, so the foot also appears when all it can show is a dash.
  if (!columns.some(({ key }) => totals.has(key) || rates.has(key))) return null
  const textOf = (key: string): string | null => {
    const total = totals.get(key)
    // A column total comes before a rate with the same key, even when it was declined.
    if (total) return total.ok ? formatColumnTotal(total.total) : null
    const rate = rates.get(key)
    return rate?.ok ? rate.text : null
  }
  const cellOf = (key: string): ReactNode => {
    // An empty cell means that no total was asked for; a dash means that one was, but can't be
    // given.
    if (!totals.has(key) && !rates.has(key)) return null
    return (
      textOf(key) ?? (
        <span aria-describedby={declineId(idPrefix, key)} className="text-muted">
          —
        </span>
      )
    )
  }
  return (
    <tfoot data-testid="genui-table-totals">
      <tr className="border-border border-t font-medium">
        {columns.map(({ key, numeric }, index) => {
          // The index keeps the React keys apart when two columns share a key.
          const id = `${index} ${key}`
          const look = cx(TABLE_CELL, 'whitespace-nowrap', numeric ? 'text-end tabular-nums' : 'text-start')
          if (index > 0) {
            return (
              <td key={id} className={look}>
                {cellOf(key)}
              </td>
            )
          }
          // The first cell is the header of the row, so it holds the label and, after it, the
          // total of its own column if there is one.
          return (
            <th key={id} scope="row" className={look}>
              {tableTotalsLabel(ofAllRows)} {cellOf(key)}
            </th>
          )
        })}
      </tr>
    </tfoot>
  )
}

type TotalNote = { readonly id: string | undefined; readonly name: string; readonly reason: string }

/** Says why a total is missing. */
export function TableTotalsNotes({ columns, entries, rateTotals = NO_RATE_TOTALS, idPrefix }: TotalsProps) {
  // Gives a list, so that `flatMap` drops the note when the table shows no column with this key.
  const noteOf = (column: string, reason: string): TotalNote[] => {
    const label = columns.find(({ key }) => key === column)?.label
    return label === undefined ? [] : [{ id: declineId(idPrefix, column), name: label, reason }]
  }
  const notes = [
    ...entries.flatMap(({ column, outcome }): TotalNote[] => {
      if (outcome.ok) return []
      // No column has this name, so there is no label to show and no dash to describe. The
      // requested name stands in quotes, without an id.
      if (outcome.code === 'no-such-column') return [{ id: undefined, name: `"${column}"`, reason: outcome.reason }]
      return noteOf(column, outcome.reason)
    }),
    ...rateTotals.flatMap(({ column, outcome }) => (outcome.ok ? [] : noteOf(column, outcome.reason))),
  ]
  if (notes.length === 0) return null
  return (
    <div data-testid="genui-table-totals-notes" className="mt-2 text-muted type-caption">
      {notes.map(({ id, name, reason }) => (
        <p key={id ?? name} id={id}>
          No total for {name}: {reason}
        </p>
      ))}
    </div>
  )
}

/**
 * Takes the rates of any table, as the note uses their names and reasons and never calls `value`.
 */
export function TableRatesNote({ rates }: { readonly rates: readonly ResolvedTableRate<never>[] }) {
  const note = tableRatesNote(rates)
  return (
    note && (
      <div data-testid="genui-table-rates-note">
        <ChartCaption>{note}</ChartCaption>
      </div>
    )
  )
}

/**
 * Reads like the cells above it. A plain total keeps their digits: four rates of 0.0004 aren't 0.002. Money without a
 * currency is a plain number there. Only money in cents is in the default one.
 */
export function formatColumnTotal(total: ColumnTotal): string {
  const { format, currency, minorPerMajor, fractionDigits } = total
  const value = wholeUnits(total)
  // Only a plain number without digits of its own gets them from the computed value. When that
  // yields none, the dataset's number format decides.
  if (format === 'number' && fractionDigits === undefined) {
    const digits = digitsOfComputed(value)
    return digits === null ? formatDatasetNumber(value) : formatMetricValue(value, 'number', null, digits)
  }
  // Both must be null here. Money with `minorPerMajor` set but no currency has to reach the last
  // line instead.
  if (format === 'currency' && currency === null && minorPerMajor === null) return formatMoneyMetric(value, null)
  return formatMetricValue(value, format, currency, fractionDigits)
}

function tableTotalsLabel(ofAllRows: boolean): string {
  return ofAllRows ? 'Total of all rows' : 'Total'
}

/** A column's key can hold anything, and `aria-describedby` splits at blanks. */
function declineId(prefix: string, column: string): string {
  // Each character other than an ASCII letter or digit becomes an underscore and four hex digits,
  // so "Net sales" turns into "Net_0020sales". An underscore is itself replaced, by "_005f", so
  // two different keys can't end up with the same id.
  const plain = column.replace(/[^a-z\d]/gi, (unit) => `_${unit.charCodeAt(0).toString(16).padStart(4, '0')}`)
  return `${prefix}-${plain}`
}
