/*
 * Draws a category widget as bars, a pie or a donut, and says how many categories were left out.
 * Sizes come from value, while the figure a person reads is the display text. Colours go by
 * position, so shapes and legend agree only while both follow the order of items. The shapes are
 * hidden from screen readers, which get labels and figures from the list.
 */
import type { DashboardWidget } from '../../../bridge/dashboards/dashboards'
import { cx } from '../../shared/cx'
import { SERIES_BG, SERIES_TEXT, seriesAt } from '../../shared/series-colors'
import { DASHBOARDS_COPY } from '../dashboards-copy'
import { pieSlices } from './pie-slices'
import { Swatch } from './widget-parts'

/**
 * Both the size in pixels and the side of the view box, so one unit in a path is one pixel.
 */
const PIE_SIZE = 144
const DONUT_HOLE = 0.58

type Categories = Extract<DashboardWidget, { kind: 'categories' }>
type ItemsProps = Pick<Categories, 'items'>

export function CategoryChart({ items, style, omitted }: Categories) {
  return (
    <>
      {style === 'bar' ? <CategoryBars items={items} /> : <CategoryPie items={items} isDonut={style === 'donut'} />}
      {omitted > 0 && <p className="text-muted type-caption">{DASHBOARDS_COPY.moreCategories(omitted)}</p>}
    </>
  )
}

function CategoryBars({ items }: ItemsProps) {
  // The largest size without its sign fills the track. Values of 50, -100 and 25 give bars of 50%,
  // 100% and 25%, so only display can show that one is negative. If all are zero, largest is 0 and
  // the width is set to 0 to avoid dividing by it.
  const largest = items.reduce((most, { value }) => Math.max(most, Math.abs(value)), 0)
  return (
    <ul className="grid grid-cols-1 gap-3">
      {items.map(({ label, value, display }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: categories may share a name, and never move.
        <li key={index} className="grid grid-cols-1 gap-1.5">
          <Entry label={label} display={display} />
          <span aria-hidden className="h-1.5 overflow-hidden rounded-full bg-subtle">
            <span
              className={cx('block h-full rounded-full', seriesAt(SERIES_BG, index))}
              style={{ width: `${largest === 0 ? 0 : (Math.abs(value) / largest) * 100}%` }}
            />
          </span>
        </li>
      ))}
    </ul>
  )
}

function CategoryPie({ items, isDonut }: ItemsProps & { isDonut: boolean }) {
  const centre = PIE_SIZE / 2
  const values = items.map(({ value }) => value)
  // With a size of 144 the centre is 72 and the radius 70, which leaves a margin of 2 around the
  // pie. A donut's hole is 72 * 0.58 = 41.76, and a plain pie passes 0.
  const slices = pieSlices(values, centre, centre - 2, isDonut ? centre * DONUT_HOLE : 0)
  // An empty path is skipped inside the map and not filtered out beforehand, so later slices keep
  // their index and with it the colour of their legend entry.
  return (
    <div className="flex flex-wrap items-center gap-x-6 gap-y-4">
      <svg aria-hidden width={PIE_SIZE} height={PIE_SIZE} viewBox={`0 0 ${PIE_SIZE} ${PIE_SIZE}`} className="shrink-0">
        {slices.map(({ path }, index) =>
          path === '' ? null : (
            // biome-ignore lint/suspicious/noArrayIndexKey: a slice is known by its position.
            <path key={index} d={path} fill="currentColor" className={seriesAt(SERIES_TEXT, index)} />
          ),
        )}
      </svg>
      <ul className="grid min-w-40 flex-1 grid-cols-1 gap-2">
        {items.map(({ label, display }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same.
          <li key={index} className="flex min-w-0 items-center gap-2">
            <Swatch position={index} />
            <Entry label={label} display={display} />
          </li>
        ))}
      </ul>
    </div>
  )
}

/**
 * The label may shrink below the width of its text and is cut there, so a long name doesn't push
 * the figure out.
 */
const Entry = ({ label, display }: { label: string; display: string }) => (
  <span className="flex min-w-0 flex-1 justify-between gap-3">
    <span data-tip-cut className="truncate text-secondary">
      {label}
    </span>
    <span className="tabular-nums">{display}</span>
  </span>
)
