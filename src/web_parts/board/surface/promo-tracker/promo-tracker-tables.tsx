/*
 * Draws a promotion tracker's tables from data that has already been parsed: a main table whose
 * rows can be tinted, and simpler view tables made of plain strings. Both are built from the same
 * section, head and cell pieces, so heading, scroll area and padding agree. Both show a status as
 * a chip, but the main table finds that column by its key and a view table by its header text. No
 * state is kept here.
 */
import { type ReactNode, useId } from 'react'
import { TONE_CLASS } from '../../../../renderer/shared/controls/tone-class'
import { cx } from '../../../../renderer/shared/cx'
import { Tooltip } from '../../../kit/overlays/tooltip'
import type { PromoMainTable, PromoView } from './read-promo-tracker-draw'

/**
 * Each row is walked in the order of `columns`, and cells are looked up by key. With columns
 * `promo`, `status`, `gmv` and a row that only has a `gmv` cell, the first place stays empty and
 * the figure still stands third. A cell whose key has no column isn't shown, and the first of two
 * cells with the same key wins. The `status` column reads the row's own `status`, not its cells.
 */
export function PromoTrackerMainTable({ table }: { readonly table: PromoMainTable }) {
  const { columns, rows, tintColumn, legend } = table
  return (
    <TableSection title="Promo tracker" note={legend.length > 0 && <Legend column={tintColumn} entries={legend} />}>
      <Head labels={columns.map(({ label }) => label)} numeric={columns.map(({ type }) => type === 'number')} />
      <tbody>
        {rows.length === 0 && (
          <tr>
            <td colSpan={columns.length} className="px-3 py-4 text-muted">
              No promo rows in this window yet.
            </td>
          </tr>
        )}
        {rows.map(({ rowId, tint, cells, status, statusTooltip }) => (
          <tr key={rowId} className={cx('border-divider border-t', tint && cx(TONE_CLASS[tint], 'text-primary'))}>
            {/* By their keys: a row that lacks a cell keeps the others under their own headers. */}
            {columns.map(({ key, type }) => (
              <Cell key={key} isNumeric={type === 'number'}>
                {key === 'status' ? (
                  <PromoTrackerStatusChip status={status} tooltip={statusTooltip} />
                ) : (
                  cells.find((cell) => cell.key === key)?.text
                )}
              </Cell>
            ))}
          </tr>
        ))}
      </tbody>
    </TableSection>
  )
}

type LegendProps = { readonly column: string; readonly entries: PromoMainTable['legend'] }

/**
 * An entry without a tint is still listed, just uncoloured. `value` is the React key, so values
 * must differ within one legend.
 */
function Legend({ column, entries }: LegendProps) {
  return (
    <ul aria-label={`Rows tinted by ${column}`} className="flex flex-wrap gap-2">
      {entries.map(({ value, tint }) => (
        <li key={value} className={cx('rounded-tick px-1.5 py-0.5 type-caption', tint && TONE_CLASS[tint])}>
          {value}
        </li>
      ))}
    </ul>
  )
}

/**
 * Everything here goes by position: a cell belongs to the header with its index, and a tooltip to
 * the row with its index. A short or empty `rowTooltips` leaves the remaining chips without a
 * tooltip.
 */
export function PromoTrackerViewTable({ view }: { readonly view: PromoView }) {
  const { title, headers, rows, emptyText, rowTooltips } = view
  // The match is exact, capitals included. Headers `['Promo', 'Status']` give 1; without such a
  // header it is -1, which equals no cell index, so all cells stay plain text.
  const statusColumn = headers.indexOf('Status')
  // Here the sentence replaces the whole table, while the main table keeps its head when it has no
  // rows.
  if (rows.length === 0) {
    return (
      <TitledSection title={title}>
        <p className="text-muted">{emptyText}</p>
      </TitledSection>
    )
  }
  return (
    <TableSection title={title}>
      <Head labels={headers} />
      <tbody>
        {rows.map((cells, row) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the rows have no ids, and never move.
          <tr key={row} className="border-divider border-t">
            {cells.map((text, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: nor do their cells.
              <Cell key={column}>
                {column === statusColumn ? <PromoTrackerStatusChip status={text} tooltip={rowTooltips[row]} /> : text}
              </Cell>
            ))}
          </tr>
        ))}
      </tbody>
    </TableSection>
  )
}

type StatusChipProps = { readonly status: string; readonly tooltip?: string | null | undefined }

export function PromoTrackerStatusChip({ status, tooltip }: StatusChipProps) {
  const look = 'inline-block whitespace-nowrap rounded-tick border border-border bg-surface px-1.5 type-caption'
  // An empty text counts as no tooltip, just like null. Such a chip isn't a tab stop, as there is
  // nothing to reach.
  if (!tooltip) return <span className={look}>{status}</span>
  return (
    <Tooltip label={tooltip}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reaches the tooltip from here. */}
      <span tabIndex={0} className={look}>
        {status}
      </span>
    </Tooltip>
  )
}

type TitledSectionProps = { readonly title: string; readonly note?: ReactNode; readonly children: ReactNode }

/**
 * `useId` ties each section to its own heading, even with several sections on one page.
 */
function TitledSection({ title, note, children }: TitledSectionProps) {
  const headingId = useId()
  return (
    <section aria-labelledby={headingId} className="grid min-w-0 gap-3">
      <h2 id={headingId} className="type-heading">
        {title}
      </h2>
      {note}
      {children}
    </section>
  )
}

/**
 * The children land directly inside `<table>`, so they have to be table parts such as a head and a
 * body.
 */
function TableSection({ children, ...section }: TitledSectionProps) {
  return (
    <TitledSection {...section}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls a wide table from here. */}
      <div tabIndex={0} className="overflow-x-auto rounded-card border border-border bg-surface">
        <table className="w-full text-left">{children}</table>
      </div>
    </TitledSection>
  )
}

type HeadProps = { readonly labels: readonly string[]; readonly numeric?: readonly boolean[] }

/**
 * `numeric` is matched to `labels` by index, and a missing entry means left-aligned. Labels also
 * serve as React keys, so they must differ within one table.
 */
function Head({ labels, numeric = [] }: HeadProps) {
  return (
    <thead className="text-muted type-label">
      <tr>
        {labels.map((label, index) => (
          <th key={label} scope="col" className={cx('px-3 py-2', numeric[index] && 'text-right')}>
            {label}
          </th>
        ))}
      </tr>
    </thead>
  )
}

/**
 * `tabular-nums` makes all digits equally wide, so that figures line up down a column.
 */
function Cell({ isNumeric = false, children }: { readonly isNumeric?: boolean; readonly children: ReactNode }) {
  return <td className={cx('px-3 py-2', isNumeric && 'text-right tabular-nums')}>{children}</td>
}
