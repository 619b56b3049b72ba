import { type ReactNode, useId, useRef } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { useOverflows } from '../../../../renderer/shared/layout/use-overflows'

type CockpitPanelProps = {
  readonly title: string
  /** Names the panel's place on the page. */
  readonly region?: string
  /** Given where the heading's id is fixed. */
  readonly headingId?: string
  readonly aside?: ReactNode
  readonly headingLevel?: 2 | 3
  /** Moves the aside to the far end of the heading's line. */
  readonly headingGrows?: boolean
  readonly children: ReactNode
}

/** A titled part of a whole-page board. */
export function CockpitPanel(props: CockpitPanelProps) {
  const { title, region, aside, headingLevel = 2, headingGrows = true, children } = props
  const ownId = useId()
  const headingId = props.headingId ?? ownId
  const Heading = headingLevel === 3 ? 'h3' : 'h2'
  return (
    <section aria-labelledby={headingId} data-parity-region={region} className="grid min-w-0 content-start gap-3">
      <div className="flex min-h-8 flex-wrap items-center gap-2">
        <Heading
          id={headingId}
          className={cx(
            'wrap-anywhere min-w-0',
            headingLevel === 3 ? 'type-strong' : 'type-title',
            headingGrows && 'grow',
          )}
        >
          {title}
        </Heading>
        {aside}
      </div>
      {children}
    </section>
  )
}

/** Rows are opaque, or what scrolls under the first column would show through it. */
const PINNED_COLUMN_CLASS =
  '[:where(&_tr)]:bg-surface [&_tr>:first-child]:sticky [&_tr>:first-child]:left-0 [&_tr>:first-child]:z-1 [&_tr>:first-child]:bg-inherit'

type CockpitTableProps = {
  readonly headers: readonly string[]
  readonly numericHeaders: ReadonlySet<string>
  readonly minWidthClass: string
  /** The table's body and foot. */
  readonly children: ReactNode
}

/** Scrolls sideways under its first column when it is wider than its panel. */
export function CockpitTable({ headers, numericHeaders, minWidthClass, children }: CockpitTableProps) {
  const box = useRef<HTMLDivElement>(null)
  const overflows = useOverflows(box)
  return (
    <div
      ref={box}
      tabIndex={overflows ? 0 : undefined}
      className="min-w-0 overflow-x-auto rounded-card border border-border bg-surface -outline-offset-2"
    >
      <table className={cx('w-full text-left', minWidthClass, PINNED_COLUMN_CLASS)}>
        <thead className="text-secondary type-label">
          <tr>
            {headers.map((header) => (
              <th key={header} scope="col" className={cx('px-3 py-2', numericHeaders.has(header) && 'text-right')}>
                {header}
              </th>
            ))}
          </tr>
        </thead>
        {children}
      </table>
    </div>
  )
}
