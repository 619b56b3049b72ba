/*
 * Shapes one source's entries to the components that show them, where a figure wins over a chart
 * and a chart over a table.
 */
import { type BoardRead, bound } from './board-source'
import { grouped } from './shop/shop-figures'

type Entry = { readonly id: string; readonly title: string; readonly status: string } & Readonly<
  Record<string, unknown>
>

/** A figure gets a count, a chart the counts by status, and a table the entries themselves. */
export function ledgerAnswer({ params, nodes }: BoardRead, source: string, entries: readonly Entry[]) {
  const shown = entries.filter(({ status }) => typeof params.status !== 'string' || status === params.status)
  if (nodes.some(({ component }) => component === 'MetricCard')) {
    return bound({ source, count: shown.length, total: entries.length, status: params.status ?? 'all' })
  }
  if (nodes.some(({ component }) => component !== 'DataTable' && component !== 'FindingsList')) {
    // The status param is not applied here: three entries, two "open" and one "done", count as 2
    // and 1 even when `params.status` is "open".
    const rows = Array.from(
      grouped(entries, ({ status }) => status),
      ([group, of]) => ({ group, count: of.length }),
    )
    return bound({ source: `${source}.counts`, rows })
  }
  return bound({ source, rows: shown })
}
