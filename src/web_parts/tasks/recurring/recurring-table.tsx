/*
 * Lays out the frame that both lists of the page share: a bordered box, a header row built from
 * the columns, and a body that the caller fills with its own rows.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'

type RecurringTableProps = {
  readonly label: string
  /** With the class of each column's width. The first takes what is left. */
  readonly columns: readonly { readonly title: string; readonly width?: string }[]
  /**
   * A class such as "min-w-180". Below that width the table stops shrinking and the box around it
   * scrolls.
   */
  readonly minWidth: string
  readonly children: ReactNode
}

/** Scrolls sideways in a narrow place. */
export function RecurringTable({ label, columns, minWidth, children }: RecurringTableProps) {
  return (
    <div className="overflow-x-auto rounded-card border border-border">
      <table aria-label={label} className={cx('w-full table-fixed text-left', minWidth)}>
        <thead className="bg-subtle">
          <tr>
            {columns.map(({ title, width }) => (
              <th key={title} scope="col" className={cx('h-9 px-4 text-secondary type-label', width)}>
                {title}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>{children}</tbody>
      </table>
    </div>
  )
}

/**
 * Goes on each body row. The line is on top, so the first row is parted from the header and the
 * last has none below.
 */
export const RECURRING_ROW_CLASS = 'border-border border-t'
