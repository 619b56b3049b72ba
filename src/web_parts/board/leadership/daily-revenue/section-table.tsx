/*
 * Draws one table of a section: the line's name, the table's own value columns, then a note and an
 * amount. Body lines and the footer's total go through the same `Row`, which keeps their columns
 * in step. Cells are matched to columns by position, while number alignment is matched by header
 * text.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { CockpitTable } from '../controls/cockpit-panel'
import { BLANK_CELL } from '../pod-economics/pod-economics-sheet-copy'
import type { DailyRevenueLine, DailyRevenueTable } from './daily-revenue-payload'
import {
  DAILY_REVENUE_BOARD_COPY as COPY,
  formatDailyRevenueDelta,
  formatDailyRevenueMoney,
} from './daily-revenue-texts'

/**
 * Headers are compared as exact text, so a column that is renamed without a change here loses its
 * right alignment.
 */
const NUMERIC_HEADERS: ReadonlySet<string> = new Set([COPY.amount, 'Payments', 'Invoices', 'Oldest, in days'])

export function SectionTable({ table }: { readonly table: DailyRevenueTable }) {
  // The order has to match the cells in `Row`. Two value columns make five headers, and the
  // message for an empty table spans all five.
  const headers = [table.lineHeader, ...table.columns, COPY.variance, COPY.amount]
  return (
    <CockpitTable headers={headers} numericHeaders={NUMERIC_HEADERS} minWidthClass="min-w-96">
      <tbody>
        {table.lines.length === 0 && table.empty !== null && (
          <tr className="border-divider border-t">
            <td colSpan={headers.length} className="px-3 py-2 text-secondary">
              {table.empty}
            </td>
          </tr>
        )}
        {table.lines.map((line, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two payments can have one name, and lines never move.
          <LineRow key={index} line={line} columns={table.columns} zebra={index % 2 === 1} />
        ))}
      </tbody>
      <tfoot>
        <Row line={table.total} columns={table.columns} className="border-border border-t type-strong" />
      </tfoot>
    </CockpitTable>
  )
}

type LineRowProps = {
  readonly line: DailyRevenueLine
  /** The headers of the value columns. */
  readonly columns: readonly string[]
  /**
   * True at odd indexes, so shading starts with the second line.
   */
  readonly zebra: boolean
}

function LineRow({ line, columns, zebra }: LineRowProps) {
  return <Row line={line} columns={columns} className={cx('border-divider border-t', zebra && 'bg-subtle')} />
}

/**
 * `Row` takes finished classes instead of `zebra`, so the total can bring its own border and
 * weight.
 */
type RowProps = Omit<LineRowProps, 'zebra'> & { readonly className: string }

function Row({ line, columns, className }: RowProps) {
  const { name, sub, cells, note, amount, currency, variance } = line
  return (
    <tr data-line={name} className={cx(className, 'align-top')}>
      <th scope="row" className="wrap-anywhere px-3 py-2">
        <WithSub text={name} sub={sub} />
      </th>
      {columns.map((column, index) => {
        // A line may have fewer cells than there are columns, or null among them. Either way an
        // empty `td` is drawn, which keeps the note and amount under their headers. Cells past the
        // last column aren't drawn. The header is also the React key, so headers must differ
        // within a table.
        const cell = cells[index]
        return (
          <td key={column} className={cx('px-3 py-2', NUMERIC_HEADERS.has(column) && 'text-right tabular-nums')}>
            {cell && <WithSub text={cell.text} sub={cell.sub} />}
          </td>
        )
      })}
      <td className="px-3 py-2 text-secondary">{note}</td>
      <td className="whitespace-nowrap px-3 py-2 text-right tabular-nums">
        <AmountCell {...{ amount, currency, variance }} />
      </td>
    </tr>
  )
}

type WithSubProps = { readonly text: ReactNode; readonly sub: string | null | undefined }

function WithSub({ text, sub }: WithSubProps) {
  return (
    <>
      {text}
      {sub && <div className="text-secondary type-caption">{sub}</div>}
    </>
  )
}

/**
 * Null and zero are kept apart: a null amount shows the blank mark and a sentence for screen
 * readers, while 0 is formatted like any other figure. The variance doesn't depend on the amount,
 * and just null hides it. A variance of 0 is drawn in the success colour, since only values below
 * zero take the other one.
 */
function AmountCell({ amount, currency, variance }: Pick<DailyRevenueLine, 'amount' | 'currency' | 'variance'>) {
  return (
    <>
      {amount === null ? (
        <Tooltip label={COPY.noFigure} tapToOpen describesTrigger={false}>
          <span>
            <span aria-hidden>{BLANK_CELL}</span>
            <span className="sr-only">{COPY.noFigure}</span>
          </span>
        </Tooltip>
      ) : (
        formatDailyRevenueMoney(amount, currency)
      )}
      {variance !== null && (
        <div className={cx('type-caption', variance < 0 ? 'text-destructive' : 'text-success')}>
          {formatDailyRevenueDelta(variance, currency)}
        </div>
      )}
    </>
  )
}
