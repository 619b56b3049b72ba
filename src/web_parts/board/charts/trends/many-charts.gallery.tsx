/*
 * Draws a dense set of charts from computed data, so repeated runs have the same points to render.
 * A button flips one piece of local state, which mounts or removes ten rows of three trend charts,
 * while the two heatmap grids are rendered from the start. The series and the grids are built once
 * when the module loads, so a press does not pay for making them.
 */
import { useState } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { ChatCardWidthProvider } from '../../contract/card-surroundings'
import { HeatmapChartView } from '../heatmap/heatmap-chart'
import { sampleTrend, sampleValues } from './sample-trends'
import { TrendChartView } from './trend-chart-view'

/**
 * Both series follow the same wave, one around 3000 and one around 4000, so an earlier value is
 * about three quarters of the current one.
 */
const priors = sampleValues(60, 3000)
const byDay = sampleTrend({ values: sampleValues(60), priors })
const byWeek = sampleTrend({ values: sampleValues(60), priors, mode: 'prior_year', grain: 'week' })
/**
 * The `as const` keeps the literal types that the `compare` prop asks for; plain strings would be
 * widened.
 */
const byLastYear = { mode: 'prior_year', off: false, layout: 'lines' } as const

/**
 * This gives 9 and 320 cells. The size is also the React key below, so two grids must not have the
 * same number of cells.
 */
const GRIDS = [gridOf(3, 3), gridOf(20, 16)]

export const TITLE = '30 charts of 60 points, and large grids'

/** Mounted by a press, so that a benchmark can time it. */
export function Section() {
  const [shows, setShows] = useState(false)
  return (
    <>
      <FoundationButton onClick={() => setShows(!shows)}>{shows ? 'Remove' : 'Draw'}</FoundationButton>
      <div data-charts className="grid grid-cols-3 gap-3">
        {shows && (
          <ChatCardWidthProvider value>{Array.from({ length: 10 }, (_, row) => drawRow(row))}</ChatCardWidthProvider>
        )}
      </div>
      {GRIDS.map(({ size, data }) => (
        <div key={size} data-grid={size}>
          <HeatmapChartView
            title={`${size} cells`}
            data={data}
            metric="Value"
            rowBy="Row"
            columnBy="Column"
            table={null}
          />
        </div>
      ))}
    </>
  )
}

/**
 * Cells run row by row. With 16 columns, index 17 becomes Row 1, C1 with the value 629 % 101 = 23.
 * As a function declaration it is hoisted, so `GRIDS` can call it further up.
 */
function gridOf(rows: number, columns: number) {
  return {
    size: rows * columns,
    data: {
      dataset: {
        columns: [
          { key: 'row', label: 'Row', type: 'string' },
          { key: 'column', label: 'Column', type: 'string' },
          { key: 'value', label: 'Value', type: 'number' },
        ],
        rows: Array.from({ length: rows * columns }, (_, index) => ({
          row: `Row ${Math.floor(index / columns)}`,
          column: `C${index % columns}`,
          value: (index * 37) % 101,
        })),
      },
    },
  }
}

/**
 * Keys need to be unique only within the array of one row. Odd rows swap the bars for an area, so
 * ten rows hold five of each.
 */
function drawRow(row: number) {
  return [
    <TrendChartView key={`bars-${row}`} title="Bars" series={byDay} variant={row % 2 ? 'area' : 'bars'} />,
    <TrendChartView key={`line-${row}`} title="Line" series={byDay} layout="line" />,
    <TrendChartView key={`years-${row}`} title="Years" series={byWeek} compare={byLastYear} />,
  ]
}
