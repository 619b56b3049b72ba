import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type ReactNode, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { usePrefersReducedMotion } from '../../../renderer/shared/web/use-prefers-reduced-motion'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { ChartCaption } from '../charts/card/card-notes'
import { MOTION_ENTER_ATTRIBUTE } from '../charts/entrance/card-mount'
import { formatMetricValue } from '../contract/figure-format'
import { SHEET_FALLBACK_NOTE, sheetFitsCells } from './sheet-table'
import { useTableLayout } from './table-layout'
import { TABLE_PAGE_SIZE } from './table-page-size'

const TABLE_PAGE_FADE_SECONDS = 0.12
const TABLE_PAGE_BODY_ATTRIBUTE = 'data-table-page'

export type TablePaging<Row> = {
  readonly pageRows: readonly Row[]
  /** From 0. */
  readonly page: number
  readonly pageCount: number
  readonly pageSize: number
  /** The places of the first and the last row shown, from 1. Both are 0 without rows. */
  readonly from: number
  readonly to: number
  readonly total: number
  readonly canPrev: boolean
  readonly canNext: boolean
  readonly prev: () => void
  readonly next: () => void
  /** All rows are shown at once. */
  readonly sheet: boolean
  /** All rows were to be shown at once, and are too many. */
  readonly sheetFallback: boolean
}

/**
 * A table is on its first page again when `resetKey` changes. `sheetCells` is how many cells the whole table has, for
 * rows that hold more than is shown.
 */
export function usePagedRows<Row>(
  rows: readonly Row[],
  resetKey: unknown = null,
  pageSize: number = TABLE_PAGE_SIZE,
  sheetCells: number = rows.length * cellsPerRow(rows[0]),
): TablePaging<Row> {
  const asksForSheet = useTableLayout().layout === 'sheet'
  const sheet = asksForSheet && sheetFitsCells(sheetCells)
  const size = Math.max(1, Math.floor(sheet ? rows.length : pageSize))
  const pageCount = Math.max(1, Math.ceil(rows.length / size))
  const cursor = usePageCursor(pageCount, resetKey)
  const start = cursor.page * size
  const pageRows = useMemo(() => rows.slice(start, start + size), [rows, start, size])
  return {
    ...cursor,
    ...{ pageRows, pageSize: size, total: rows.length, sheet, sheetFallback: asksForSheet && !sheet },
    from: rows.length === 0 ? 0 : start + 1,
    to: start + pageRows.length,
  }
}

function cellsPerRow(row: unknown): number {
  return typeof row === 'object' && row !== null ? Object.keys(row).length : 1
}

export type PageCursor = Pick<TablePaging<unknown>, 'page' | 'pageCount' | 'canPrev' | 'canNext' | 'prev' | 'next'>

export function usePageCursor(pageCount: number, resetKey: unknown): PageCursor {
  const [kept, setKept] = useState({ resetKey, page: 0 })
  if (!Object.is(kept.resetKey, resetKey)) setKept({ resetKey, page: 0 })
  const page = Math.min(kept.page, pageCount - 1)
  const turnTo = (next: number) => setKept({ resetKey, page: Math.min(Math.max(next, 0), pageCount - 1) })
  return {
    ...{ page, pageCount, canPrev: page > 0, canNext: page < pageCount - 1 },
    prev: () => turnTo(page - 1),
    next: () => turnTo(page + 1),
  }
}

type TablePageBodyProps = { readonly paging: Pick<PageCursor, 'page'>; readonly children: ReactNode }

/** A fresh body for each page, which fades in when a page is turned. */
export function TablePageBody({ paging: { page }, children }: TablePageBodyProps) {
  const [first] = useState(page)
  const [hasTurned, setHasTurned] = useState(false)
  if (!hasTurned && page !== first) setHasTurned(true)
  return (
    <PageBody key={page} fades={hasTurned}>
      {children}
    </PageBody>
  )
}

function PageBody({ fades, children }: { readonly fades: boolean; readonly children: ReactNode }) {
  const body = useRef<HTMLTableSectionElement>(null)
  const prefersLess = usePrefersReducedMotion()
  const [isFading] = useState(fades && !prefersLess)
  useLayoutEffect(() => {
    if (!isFading || !body.current || !('animate' in body.current)) return // Unit tests run without animations.
    const fade = body.current.animate([{ opacity: 0 }, {}], TABLE_PAGE_FADE_SECONDS * 1000)
    return () => fade.cancel()
  }, [isFading])
  const marks = { [TABLE_PAGE_BODY_ATTRIBUTE]: isFading ? 'fade' : 'still', [MOTION_ENTER_ATTRIBUTE]: '' }
  return (
    <tbody ref={body} {...marks}>
      {children}
    </tbody>
  )
}

export function TablePager({ paging }: { readonly paging: Omit<TablePaging<unknown>, 'pageRows'> }) {
  const previous = useRef<HTMLButtonElement>(null)
  const next = useRef<HTMLButtonElement>(null)
  const { from, to, total, page, pageCount, canPrev, canNext, sheetFallback } = paging
  const note = sheetFallback && <ChartCaption>{SHEET_FALLBACK_NOTE}</ChartCaption>
  const { title } = useTableLayout()
  if (pageCount <= 1) return note
  return (
    <>
      {note}
      <nav
        aria-label={title ? `Pages of ${title}` : 'Table pages'}
        className="mt-2 flex flex-wrap items-center justify-between gap-2"
      >
        <span role="status" className="text-secondary tabular-nums type-caption">
          Rows {formatMetricValue(from)}–{formatMetricValue(to)} of {formatMetricValue(total)}
        </span>
        <span className="flex gap-2">
          <FoundationButton
            ref={previous}
            size="sm"
            aria-label="Previous page"
            disabledReason={canPrev ? null : 'Already on the first page'}
            onClick={() => {
              paging.prev()
              // It is about to be disabled.
              if (page === 1) next.current?.focus()
            }}
          >
            <ChevronLeft aria-hidden size={14} />
            Previous
          </FoundationButton>
          <FoundationButton
            ref={next}
            size="sm"
            aria-label="Next page"
            disabledReason={canNext ? null : 'Already on the last page'}
            onClick={() => {
              paging.next()
              if (page === pageCount - 2) previous.current?.focus()
            }}
          >
            Next
            <ChevronRight aria-hidden size={14} />
          </FoundationButton>
        </span>
      </nav>
    </>
  )
}

type TableLoadedNoteProps = { readonly loaded: number; readonly total: number; readonly noun: string }

/** For a source that has more rows than it answered. */
export function TableLoadedNote({ loaded, total, noun }: TableLoadedNoteProps) {
  if (total <= loaded) return null
  return (
    <ChartCaption>
      Loaded {formatMetricValue(loaded)} of {formatMetricValue(total)} {noun}
    </ChartCaption>
  )
}
