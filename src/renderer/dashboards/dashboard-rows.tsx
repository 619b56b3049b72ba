import type { DashboardRow } from '../../bridge/dashboards/dashboards'
import { cx } from '../shared/cx'
import { Widget } from './widgets/widget'

/** Up to six small widgets stand in one line on a wide page. */
const SMALL_WIDE = [
  '',
  '',
  '@4xl:grid-cols-2',
  '@4xl:grid-cols-3',
  '@4xl:grid-cols-4',
  '@4xl:grid-cols-5',
  '@4xl:grid-cols-6',
]

/** The page's own widgets, row by row. */
export function DashboardRows({ rows, webLink }: { rows: readonly DashboardRow[]; webLink: string | null }) {
  return (
    <div className="grid grid-cols-1 gap-4">
      {rows.map((row, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the rows of one answer never move.
        <div key={index} className={rowClass(row)}>
          {row.widgets.map((widget, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: nor do its widgets, whose ids may repeat.
            <Widget key={place} widget={widget} webLink={webLink} />
          ))}
        </div>
      ))}
    </div>
  )
}

function rowClass({ widgets }: DashboardRow): string {
  const count = widgets.length
  const areSmall = count > 1 && widgets.every(({ kind }) => kind === 'metric' || kind === 'unavailable')
  if (areSmall) return cx('grid grid-cols-2 gap-4 @lg:grid-cols-3', SMALL_WIDE[Math.min(count, 6)])
  return cx('grid grid-cols-1 gap-4', count > 1 && '@3xl:grid-cols-2', count > 2 && '@5xl:grid-cols-3')
}
