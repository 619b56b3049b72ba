import type { ReactNode } from 'react'
import { isSafeExternalUrl } from '../../../../bridge/is-safe-external-url'
import { mediumUtcDay } from '../../../../renderer/shared/dates/utc-day'
import { digitsOfComputed, formatFigure, presentScalarCell } from '../../contract/figure-format'
import { numericStringValue } from '../../contract/numeric-string-value'
import { type GenericRow, ROW_URL_KEY, renderCell } from '../../data/tables/generic-rows'
import { isBadgeColumn, statusChip, unknownLabelFor } from '../../tables/status-cells'
import { EmptyCell } from '../../tables/table-cells'

/** The cells of a source that nothing more is known about. */

export const EMPTY_TEXT = '—'

const IDENTIFIER_KEY = /(?:^|_)(?:id|gid|guid|uuid|sku|key|code|identifier|handle|phone|zip|postcode|year)$|^num$/
/** "Revenue last year" is an amount. */
const FIGURE_OF_A_YEAR = /_(?:last|this|next|previous|prior|past|current|per|a|each|same|over|to|on)_year$/
const UUID = /^[\da-f]{8}-(?:[\da-f]{4}-){3}[\da-f]{12}$/i
/** "gid://shop/Order/1234" */
const ID_PATH = /^\w+:\/\/.*\/([\w-]+)$/
const ISO_DAY_OR_MOMENT = /^\d{4}-\d\d-\d\d(?:[T ]\d\d:\d\d.*)?$/

/** Digits that name something are no figure: "orderId", "Order ID", "Year". Takes a column's key or its header. */
export function isIdentifierColumn(name: string): boolean {
  const words = name.trim().replace(/([a-z\d])([A-Z])/g, '$1_$2')
  const key = words.toLowerCase().replace(/[\s-]+/g, '_')
  return IDENTIFIER_KEY.test(key) && !FIGURE_OF_A_YEAR.test(key)
}

/** An id as it is shown, with the whole one where that is shortened. */
export function formatIdCell(key: string, text: string): { readonly shown: string; readonly whole: string | null } {
  const isId = isIdentifierColumn(key)
  const shown = isId && UUID.test(text) ? `${text.slice(0, 8)}…` : (isId && ID_PATH.exec(text)?.[1]) || text
  return { shown, whole: shown === text ? null : text }
}

/** "Mar 5, 2026" for a day or a moment, as it is written. */
export function isoDateCellText(text: string): string | null {
  return ISO_DAY_OR_MOMENT.test(text) ? mediumUtcDay(text.slice(0, 10)) : null
}

export function genericCellText(
  value: unknown,
  key: string,
  column: number,
  isNumeric: boolean,
  firstNamesRows: boolean,
  digits?: number,
): string {
  const { shown } = formatIdCell(key, renderCell(value))
  if (isNumeric) return shown === EMPTY_TEXT ? shown : scalarCellText(shown, digits)
  const unknown = column === 0 ? unknownLabelFor(value, firstNamesRows) : null
  return unknown ?? isoDateCellText(shown) ?? shown
}

/** A number with its own digits after the point, or with those of its column. */
export function scalarCellText(text: string, digits?: number): string {
  const { figure } = presentScalarCell(text)
  return formatFigure(digits === undefined || 'text' in figure ? figure : { ...figure, fractionDigits: digits })
}

/** The most digits after the point in a column, so that its points stand in one line. */
export function mostFractionDigits(texts: readonly string[]): number {
  return texts.reduce((most, text) => Math.max(most, fractionDigits(text.trim())), 0)
}

function fractionDigits(text: string): number {
  const value = numericStringValue(text)
  return (value === null ? null : digitsOfComputed(value)) ?? text.split('.')[1]?.length ?? 0
}

/** The address of a row, where it is one that may be opened. */
export function rowUrl(row: GenericRow): string | null {
  const url = Object.hasOwn(row, ROW_URL_KEY) ? row[ROW_URL_KEY] : null
  return typeof url === 'string' && isSafeExternalUrl(url) ? url : null
}

type TableCellProps = {
  readonly column: string
  readonly text: string
  readonly href: string | null
  /** Says more than the text. */
  readonly title: string | null
}

export function TableCell({ column, text, href, title }: TableCellProps): ReactNode {
  if (text === EMPTY_TEXT) return <EmptyCell />
  const chip = isBadgeColumn(column) ? statusChip(text) : null
  if (chip) return chip
  if (href) {
    return (
      <a
        href={href}
        target="_blank"
        rel="noopener noreferrer"
        data-tip={title ?? undefined}
        className="text-accent hover:underline"
      >
        {text}
      </a>
    )
  }
  return title ? <span data-tip={title}>{text}</span> : text
}
