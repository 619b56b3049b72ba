import type { ReactNode } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { Tooltip } from '../../../../kit/overlays/tooltip'
import { Link } from '../../../../runtime/navigation/link'

export type AgencyColumn = {
  readonly label: string
  readonly numeric?: boolean
  /** The tooltip of the head. */
  readonly title?: string | undefined
  /** A sentence about the column, which the keyboard and a tap reach too. */
  readonly explained?: string
}

/** For the cells of such a table. Its first column stays in sight, on the ground of its row. */
export const ROW_HEADER_CLASS = 'sticky left-0 bg-inherit py-2 pr-3 text-left font-medium'
export const CELL_CLASS = 'px-2.5 py-2'
export const NUMBER_CELL_CLASS = 'whitespace-nowrap px-2.5 py-2 text-right tabular-nums'

type AgencyTableProps = {
  readonly columns: readonly AgencyColumn[]
  /** In px. A narrower card scrolls sideways. */
  readonly minWidth?: number
  /** The rows. */
  readonly children: ReactNode
}

export function AgencyTable({ columns, minWidth, children }: AgencyTableProps) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls a wide table from here.
    <div tabIndex={0} className="min-w-0 overflow-x-auto rounded-tick">
      <table style={{ minWidth }} className="w-full text-left">
        <AgencyHead columns={columns} />
        <tbody className="[&>tr]:border-divider [&>tr]:border-t [&>tr]:bg-(--card-ground,var(--surface)) [&>tr]:data-selected:bg-subtle">
          {children}
        </tbody>
      </table>
    </div>
  )
}

function AgencyHead({ columns }: Pick<AgencyTableProps, 'columns'>) {
  return (
    <thead className="text-muted type-label">
      <tr className="bg-(--card-ground,var(--surface))">
        {columns.map(({ label, numeric, title, explained }, index) => (
          <th
            key={label}
            scope="col"
            data-tip={title}
            className={cx(
              'py-2 pr-2.5 align-bottom',
              index === 0 ? 'sticky left-0 bg-inherit' : 'pl-2.5',
              numeric && 'text-right',
            )}
          >
            {explained ? (
              <Tooltip label={explained} tapToOpen>
                <button type="button" className="rounded-tick uppercase underline decoration-dotted underline-offset-2">
                  {label}
                </button>
              </Tooltip>
            ) : (
              label
            )}
          </th>
        ))}
      </tr>
    </thead>
  )
}

type ClientNameProps = { readonly clientId: string; readonly name: string }

export function ClientName({ clientId, name }: ClientNameProps) {
  return (
    <Link
      href={`/clients/${encodeURIComponent(clientId)}`}
      data-tip-cut
      className="inline-block max-w-48 truncate rounded-tick align-bottom text-accent underline"
    >
      {name}
    </Link>
  )
}
