import { type ReactNode, useId } from 'react'
import { cx } from '../../shared/cx'
import { SERIES_BG, seriesAt } from '../../shared/series-colors'

export const CARD_CLASS = 'grid min-w-0 grid-cols-1 content-start rounded-card border border-border bg-surface p-4'

/** A card named by its title. Two cards may share a title, so it is no landmark. */
export function Card({ title, children }: { title: string; children: ReactNode }) {
  const id = useId()
  return (
    <article aria-labelledby={id} className={cx(CARD_CLASS, 'gap-3')}>
      <h2 id={id} className="wrap-anywhere type-heading">
        {title}
      </h2>
      {children}
    </article>
  )
}

export const Empty = ({ children }: { children: string }) => <p className="py-6 text-center text-muted">{children}</p>

type LegendItem = { readonly label: string; readonly position: number }

/** Hidden from screen readers, which get the chart's table. */
export function Legend({ items }: { items: readonly LegendItem[] }) {
  return (
    <ul aria-hidden className="flex min-w-0 flex-wrap gap-x-4 gap-y-1 text-secondary type-caption">
      {items.map(({ label, position }) => (
        <li key={position} className="flex items-center gap-1.5">
          <Swatch position={position} />
          {label}
        </li>
      ))}
    </ul>
  )
}

export const Swatch = ({ position }: { position: number }) => (
  <span aria-hidden className={cx('size-2.5 shrink-0 rounded-full', seriesAt(SERIES_BG, position))} />
)

type ChartTableProps = { title: string; head: readonly string[]; rows: readonly (readonly string[])[] }

/** A chart's points for screen readers. */
export function ChartTable({ title, head, rows }: ChartTableProps) {
  return (
    <div className="sr-only">
      <table>
        <caption>{title}</caption>
        <thead>
          <tr>
            {head.map((cell, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: cells may repeat, and never move.
              <th key={column} scope="col">
                {cell}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((cells, row) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same.
            <tr key={row}>
              {cells.map((cell, column) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: the same.
                <td key={column}>{cell}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}
