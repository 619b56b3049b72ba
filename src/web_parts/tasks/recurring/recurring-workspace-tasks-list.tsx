/*
 * Lists the workspace's repeating tasks in the shared table, read-only, with the status and the
 * due day put into words. A row with an href can be clicked anywhere: its link spreads an
 * invisible layer over the row, which is why the row is positioned as "relative". Without an href
 * the title is plain text and the row has no hover colour.
 */
import { Repeat } from 'lucide-react'
import { Pill } from '../../../renderer/shared/controls/pill'
import { cx } from '../../../renderer/shared/cx'
import { xeluStatusTone } from '../../field-cells/status-vocabulary'
import { Link } from '../../runtime/navigation/link'
import { formatDue } from './next-run-text'
import type { RecurringWorkspaceTask } from './recurring-read'
import { RECURRING_ROW_CLASS, RecurringTable } from './recurring-table'

/**
 * Both the visible heading and the table's accessible name.
 */
const HEADING = 'Tasks'
const COLUMNS = [
  { title: 'Task' },
  { title: 'Repeats', width: 'w-50' },
  { title: 'Next due', width: 'w-32' },
  { title: 'Status', width: 'w-32' },
]

/** The tasks that repeat. Nothing at all when there are none. */
export function RecurringWorkspaceTasksList({ items }: { readonly items: readonly RecurringWorkspaceTask[] }) {
  // The heading goes away along with the table, so the page shows no empty section.
  if (items.length === 0) return null
  return (
    <section className="grid gap-3">
      <h2 className="type-heading">{HEADING}</h2>
      <RecurringTable label={HEADING} columns={COLUMNS} minWidth="min-w-175">
        {items.map((item) => (
          <tr key={item.id} className={cx(RECURRING_ROW_CLASS, 'relative h-17', item.href && 'hover:bg-hover')}>
            <TaskCells item={item} />
          </tr>
        ))}
      </RecurringTable>
    </section>
  )
}

function TaskCells({ item }: { readonly item: RecurringWorkspaceTask }) {
  const { href, title, key, cadenceLabel, dueDate, status } = item
  // Built once, since it is drawn either inside the link or bare.
  const name = (
    <span dir="auto" data-tip-cut className="block truncate type-strong">
      {title}
    </span>
  )
  return (
    <>
      <td className="px-4">
        <div className="flex items-center gap-3">
          <span
            aria-hidden
            className="grid size-8 shrink-0 place-items-center rounded-control border border-border bg-subtle text-secondary"
          >
            <Repeat strokeWidth={1.5} className="size-4" />
          </span>
          <div className="min-w-0">
            {href ? (
              // It covers the whole row.
              <Link
                href={href}
                className="outline-none after:absolute after:inset-0 after:-outline-offset-2 focus-visible:after:outline-2 focus-visible:after:outline-accent"
              >
                {name}
              </Link>
            ) : (
              name
            )}
            <span className="block truncate text-secondary type-caption">{key}</span>
          </div>
        </div>
      </td>
      <td className="px-4 text-secondary">{cadenceLabel}</td>
      <td className="px-4">{formatDue(dueDate)}</td>
      <td className="px-4">
        <Pill tone={xeluStatusTone(status) ?? 'slate'}>{statusWords(status)}</Pill>
      </td>
    </>
  )
}

/** "In Progress" for "in_progress". */
function statusWords(status: string): string {
  // The lookbehind picks a letter at the start or after a space, so "in_progress" becomes "in
  // progress" and then "In Progress", while "re-opened" becomes "Re-opened". \p{L} takes in
  // letters beyond the Latin ones.
  return status.replace('_', ' ').replace(/(?<!\S)\p{L}/gu, (letter) => letter.toUpperCase())
}
