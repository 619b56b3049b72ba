import type { DashboardRow } from '../../bridge/dashboards/dashboards'
import { cx } from '../shared/cx'
import { WhenIdle } from '../shared/layout/when-idle'
import { Bone } from '../shared/states/skeleton'
import { Widget } from './widgets/widget'

/** As many as a tall window shows. */
const FIRST_ROWS = 6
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
      {rows.map((row, index) => {
        const widgets = row.widgets.map((widget, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the widgets of one answer never move, and their ids may repeat.
          <Widget key={place} widget={widget} webLink={webLink} />
        ))
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: nor do its rows.
          <div key={index} className={rowClass(row)}>
            {index < FIRST_ROWS ? (
              widgets
            ) : (
              <WhenIdle fallback={<Bone radius="none" className="col-span-full h-48 rounded-card" />}>
                {widgets}
              </WhenIdle>
            )}
          </div>
        )
      })}
    </div>
  )
}

function rowClass({ widgets }: DashboardRow): string {
  const count = widgets.length
  const areSmall = count > 1 && widgets.every(({ kind }) => kind === 'metric' || kind === 'unavailable')
  if (areSmall) return cx('grid grid-cols-2 gap-4 @lg:grid-cols-3', SMALL_WIDE[Math.min(count, 6)])
  return cx('grid grid-cols-1 gap-4', count > 1 && '@3xl:grid-cols-2', count > 2 && '@5xl:grid-cols-3')
}
