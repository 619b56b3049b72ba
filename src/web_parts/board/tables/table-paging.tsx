import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { TABLE_PAGE_SIZE } from './table-page-size'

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
}

/** A table is on its first page again when `resetKey` changes. */
export function usePagedRows<Row>(
  rows: readonly Row[],
  resetKey: unknown = null,
  pageSize: number = TABLE_PAGE_SIZE,
): TablePaging<Row> {
  const size = Math.max(1, Math.floor(pageSize))
  const pageCount = Math.max(1, Math.ceil(rows.length / size))
  const cursor = usePageCursor(pageCount, resetKey)
  const start = cursor.page * size
  const pageRows = rows.slice(start, start + size)
  const from = rows.length === 0 ? 0 : start + 1
  return { ...cursor, pageRows, pageSize: size, from, to: start + pageRows.length, total: rows.length }
}

export type PageCursor = Pick<TablePaging<unknown>, 'page' | 'pageCount' | 'canPrev' | 'canNext' | 'prev' | 'next'>

export function usePageCursor(pageCount: number, resetKey: unknown): PageCursor {
  const [kept, setKept] = useState({ resetKey, page: 0 })
  const page = kept.resetKey === resetKey ? Math.min(kept.page, pageCount - 1) : 0
  const turnTo = (next: number) => setKept({ resetKey, page: Math.min(Math.max(next, 0), pageCount - 1) })
  return {
    ...{ page, pageCount, canPrev: page > 0, canNext: page < pageCount - 1 },
    prev: () => turnTo(page - 1),
    next: () => turnTo(page + 1),
  }
}

/** A fresh body for each page. */
export function TablePageBody({
  paging,
  children,
}: {
  readonly paging: Pick<PageCursor, 'page'>
  readonly children: ReactNode
}) {
  return <tbody key={paging.page}>{children}</tbody>
}

export function TablePager({ paging }: { readonly paging: Omit<TablePaging<unknown>, 'pageRows'> }) {
  const previous = useRef<HTMLButtonElement>(null)
  const next = useRef<HTMLButtonElement>(null)
  const { from, to, total, page, pageCount, canPrev, canNext } = paging
  if (pageCount <= 1) return null
  return (
    <nav aria-label="Table pages" className="mt-2 flex flex-wrap items-center justify-between gap-2">
      <span role="status" className="text-secondary tabular-nums type-caption">
        Rows {from}–{to} of {total}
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
  )
}
