import { type ReactNode, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import type { GroupedPageItem, RowGroup } from '../../data/datasets/dataset-row-groups'
import { ROW_GROUP_SLOT, RowGroupToggle } from '../../tables/table-cells'
import type { PageCursor, TablePaging } from '../../tables/table-paging'
import { useTextCellCap } from '../../tables/text-cell-cap'

/** The groups that the reader has folded. All are open at first. */
export function useFoldedGroups() {
  const [folded, setFolded] = useState<ReadonlySet<string>>(new Set())
  return {
    isOpen: (key: string | null) => key === null || !folded.has(key),
    toggle(key: string | null) {
      if (key === null) return
      const next = new Set(folded)
      if (!next.delete(key)) next.add(key)
      setFolded(next)
    },
  }
}

/** Folded rows still count, so that the pages don't change under the reader. */
export function groupedPaging(
  cursor: PageCursor,
  pages: readonly (readonly GroupedPageItem[])[],
): TablePaging<GroupedPageItem> {
  const pageRows = pages[cursor.page] ?? []
  const before = pages.slice(0, cursor.page).reduce((sum, page) => sum + page.length, 0)
  const total = pages.reduce((sum, page) => sum + page.length, 0)
  return {
    ...cursor,
    pageRows,
    pageSize: pageRows.length,
    from: total === 0 ? 0 : before + 1,
    to: before + pageRows.length,
    total,
    // Groups are always paged.
    sheet: false,
    sheetFallback: false,
  }
}

/** An empty slot for a group without details, so that all group rows line up. */
export function rowGroupToggleFor(group: RowGroup, open: boolean, toggle: () => void): ReactNode {
  if (group.key === null || group.details.length === 0) return <span aria-hidden className={ROW_GROUP_SLOT} />
  return <RowGroupToggle label={group.label} expanded={open} onToggle={toggle} />
}

export function RowGroupLabel({ content, numeric }: { readonly content: ReactNode; readonly numeric: boolean }) {
  const cap = useTextCellCap()
  if (numeric || typeof content !== 'string' || !/\s/.test(content.trim())) return content
  return (
    <span data-tip={content} className={cx('truncate', cap)}>
      {content}
    </span>
  )
}
