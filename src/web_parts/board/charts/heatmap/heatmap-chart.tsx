/*
 * Shows one measure by two columns as a grid of shaded cells, or a note or plain table when no
 * grid can be made. Normalising the data decides which of these appears. The cells are then
 * flattened row by row into one list, and a cell's index in it is what hover, focus and arrow keys
 * work with, so that order must hold throughout. The picture, the targets laid over it and the row
 * labels are separate layers that meet only because they use the same cell height and gap.
 */
import { memo, type ReactNode, useMemo, useRef } from 'react'
import { useCoarsePointer } from '../../../../renderer/shared/web/use-coarse-pointer'
import { formatMetricValue } from '../../contract/figure-format'
import { ChartNote } from '../card/card-notes'
import { ChartCard } from '../card/chart-card'
import { ChartFallback } from '../card/chart-fallback'
import { chartSeriesFill } from '../chart-series-fill'
import { ChartBoxHoverChip } from '../plot/chart-box-hover-chip'
import { CHART_ZERO_BASELINE_DASH } from '../plot/chart-constants'
import type { ChartHover } from '../plot/chip-position'
import { MarkTargets } from '../plot/mark-targets'
import { Plot } from '../plot/plot'
import { SlotAxis } from '../plot/slot-axis'
import { useChartHover } from '../plot/use-chart-hover'
import { type HeatmapCell, type HeatmapGrid, type HeatmapSeries, normalizeHeatmapSeries } from './heatmap-series'
import {
  HEATMAP_AXIS_HEIGHT,
  HEATMAP_CELL_GAP,
  HEATMAP_CELL_HEIGHT,
  HEATMAP_CELL_HEIGHT_COARSE,
  heatmapChartHeight,
} from './heatmap-size'
import { HEATMAP_NO_DATA, heatmapChartFallbackNoteText } from './heatmap-texts'

const HEATMAP_CELL_RADIUS = 3
const HEATMAP_MISSING_CELL_STROKE = 'var(--border)'
/** Even the lowest value is seen, and its neighbour is told from it. */
const LIGHTEST_SHADE = 0.14

export interface HeatmapChartProps {
  readonly title: string
  /**
   * Unchecked input: normalizeHeatmapSeries decides whether it can be used.
   */
  readonly data: unknown
  readonly metric: string
  readonly rowBy: string
  readonly columnBy: string
  /** Shown when the data is no table. */
  readonly table: ReactNode
}

/** One measure by two columns, as a grid of shades. */
export function HeatmapChartView({ title, data, metric, rowBy, columnBy, table }: HeatmapChartProps) {
  // Depends on the three names one by one, because the object that holds them is new at each
  // render.
  const series = useMemo(
    () => normalizeHeatmapSeries(data, { metric, rowBy, columnBy }),
    [data, metric, rowBy, columnBy],
  )
  if (!series) return <ChartFallback note={heatmapChartFallbackNoteText()}>{table}</ChartFallback>
  return <HeatmapCard title={title} series={series} />
}

function HeatmapCard({ title, series }: { readonly title: string; readonly series: HeatmapSeries }) {
  // A refusal and an empty result both end as a note under the title. Past these two checks the
  // series is a grid.
  if (series.kind === 'refusal') return <ChartNote title={title} message={series.reason} />
  if (series.kind === 'empty') return <ChartNote title={title} message={series.note} />
  return (
    <ChartCard title={title} captions={series.captions}>
      <Heatmap grid={series} />
    </ChartCard>
  )
}

interface PlacedCell {
  readonly row: number
  readonly column: number
  readonly cell: HeatmapCell | null
  /** What the chip says, and what a screen reader says. */
  readonly chip: string
  readonly reading: string
}

/**
 * Row by row, so the cell at row 2 and column 1 of 5 columns has index 2 * 5 + 1 = 11. The target
 * layer and heatmapKeyTarget count the same way.
 */
function placedCells({ measure, rowHeader, columnHeader, rows, columns, cells }: HeatmapGrid): PlacedCell[] {
  return cells.flatMap((row, rowIndex) =>
    row.map((cell, columnIndex): PlacedCell => {
      // Null for a missing cell, which both texts then replace with the no-data wording. A value
      // of 0 is formatted like any other.
      const value = cell && formatMetricValue(cell.value, measure.format, measure.currency)
      const [rowLabel, columnLabel] = [rows[rowIndex], columns[columnIndex]]
      const place = `${rowHeader}: ${rowLabel}, ${columnHeader}: ${columnLabel}`
      return {
        row: rowIndex,
        column: columnIndex,
        cell,
        chip: `${value === null ? HEATMAP_NO_DATA : `${measure.label} ${value}`} · ${rowLabel} · ${columnLabel}`,
        reading: `${place}, ${value === null ? HEATMAP_NO_DATA : `${measure.label}: ${value}`}`,
      }
    }),
  )
}

function Heatmap({ grid }: { readonly grid: HeatmapGrid }) {
  const cellHeight = useCoarsePointer() ? HEATMAP_CELL_HEIGHT_COARSE : HEATMAP_CELL_HEIGHT
  // Keeps the same list while the grid is unchanged, so a hover, which renders this component
  // again, does not make the memoised plot redraw its cells.
  const cells = useMemo(() => placedCells(grid), [grid])
  // The outer box includes the row labels and the inner one only the plot. The chip needs both, as
  // its position is given within the plot but it is drawn in the outer box.
  const boxRef = useRef<HTMLDivElement>(null)
  const plotRef = useRef<HTMLDivElement>(null)
  const { hover, setHover } = useChartHover(cells.map(({ reading }) => reading))
  const shown = { grid, cells, cellHeight }
  return (
    <div ref={boxRef} className="relative flex gap-2">
      <HeatmapRowLabels labels={grid.rows} cellHeight={cellHeight} />
      <div ref={plotRef} className="relative min-w-0 grow">
        <HeatmapPlot {...shown} />
        <HeatmapCellTargets {...shown} onHover={setHover} />
      </div>
      {hover && <ChartBoxHoverChip hover={hover} boxRef={boxRef} plotRef={plotRef} />}
    </div>
  )
}

interface HeatmapPlotProps {
  readonly grid: HeatmapGrid
  readonly cells: readonly PlacedCell[]
  readonly cellHeight: number
}

interface HeatmapCellTargetsProps extends HeatmapPlotProps {
  readonly onHover: (hover: ChartHover | null) => void
}

const HeatmapCellTargets = memo(function HeatmapCellTargets({
  grid: { rows, columns },
  cells,
  cellHeight,
  onHover,
}: HeatmapCellTargetsProps) {
  function showCell(index: number) {
    const shown = cells[index]
    // An index without a cell leaves the present hover as it is.
    if (!shown) return
    // The same row step as in HeatmapPlot. If one changes alone, the chip no longer sits at its
    // cell.
    const y = shown.row * (cellHeight + HEATMAP_CELL_GAP)
    // The middle of the column as a part of the whole width, so no px width is needed here: column
    // 1 of 4 gives 1.5 / 4 = 0.375.
    const xFraction = (shown.column + 0.5) / columns.length
    onHover({ readout: shown.chip, x: 0, xFraction, y, yBelow: y + cellHeight })
  }

  return (
    <MarkTargets
      className="inset-x-0 top-0 grid"
      style={{
        gap: HEATMAP_CELL_GAP,
        gridTemplateColumns: `repeat(${columns.length}, minmax(0, 1fr))`,
        gridAutoRows: cellHeight,
      }}
      readings={cells.map(({ reading }) => reading)}
      remembersFocus
      keyTarget={(key, index, toEnds) => heatmapKeyTarget(key, index, rows.length, columns.length, toEnds)}
      onShow={showCell}
      onHide={() => onHover(null)}
    />
  )
})

/** Moves stop at the edges. `toEnds` leads to the first or the last cell of the whole grid. */
export function heatmapKeyTarget(
  key: string,
  index: number,
  rows: number,
  columns: number,
  toEnds: boolean,
): number | null {
  // A grid without cells has nowhere to go, and zero columns would make the division below
  // meaningless.
  if (rows === 0 || columns === 0) return null
  // Index 7 in 5 columns is row 1, column 2.
  const [row, column] = [Math.floor(index / columns), index % columns]
  // Row and column are limited separately, so ArrowRight in the last column stays put instead of
  // moving on to the next row.
  const cellAt = (r: number, c: number) =>
    Math.max(0, Math.min(r, rows - 1)) * columns + Math.max(0, Math.min(c, columns - 1))
  switch (key) {
    case 'ArrowRight':
      return cellAt(row, column + 1)
    case 'ArrowLeft':
      return cellAt(row, column - 1)
    case 'ArrowDown':
      return cellAt(row + 1, column)
    case 'ArrowUp':
      return cellAt(row - 1, column)
    case 'Home':
      return toEnds ? 0 : cellAt(row, 0)
    case 'End':
      return toEnds ? rows * columns - 1 : cellAt(row, columns - 1)
    default:
      // Null means that the key is not one that moves through the grid.
      return null
  }
}

const HeatmapPlot = memo(function HeatmapPlot({ grid, cells, cellHeight }: HeatmapPlotProps) {
  const { rows, columns, columnTicks } = grid
  return (
    <Plot height={heatmapChartHeight(rows.length, cellHeight)} margins={{ bottom: HEATMAP_AXIS_HEIGHT }}>
      {(area) => {
        // What is left after the gaps, divided evenly: with a gap of 2 px, 206 px and 4 columns
        // give (206 - 6) / 4 = 50. The floor of 1 px keeps cells from vanishing or turning
        // negative when the gaps alone fill the width.
        const width = Math.max(1, (area.right - HEATMAP_CELL_GAP * (columns.length - 1)) / columns.length)
        const marks = cells.map(({ row, column, cell }) => {
          const place = {
            x: column * (width + HEATMAP_CELL_GAP),
            y: row * (cellHeight + HEATMAP_CELL_GAP),
            width,
            height: cellHeight,
            rx: HEATMAP_CELL_RADIUS,
          }
          // The space keeps row 1, column 11 apart from row 11, column 1.
          const key = `${row} ${column}`
          return cell ? (
            <rect key={key} {...place} {...heatmapCellColor(cell.shade)} />
          ) : (
            <MissingCellOutline key={key} {...place} />
          )
        })
        return (
          <>
            {marks}
            <SlotAxis area={area} labels={columnTicks} />
          </>
        )
      }}
    </Plot>
  )
})

function heatmapCellColor(shade: number) {
  // Spreads shades from 0 to 1 over opacities from 0.14 to 1, so a shade of 0.5 gives 0.14 + 0.86
  // * 0.5 = 0.57. One colour serves the whole grid, and only the opacity differs.
  return { fill: chartSeriesFill(0).fill, fillOpacity: LIGHTEST_SHADE + (1 - LIGHTEST_SHADE) * shade }
}

interface CellPlace {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
  readonly rx: number
}

/**
 * A stroke is centred on its edge, so half of its 1 px would fall outside the cell. Moving the
 * rect in by 0.5 and making it 1 px smaller keeps the outline within the room of a filled cell.
 */
function MissingCellOutline({ x, y, width, height, rx }: CellPlace) {
  return (
    <rect
      x={x + 0.5}
      y={y + 0.5}
      width={Math.max(0, width - 1)}
      height={height - 1}
      rx={rx}
      fill="none"
      stroke={HEATMAP_MISSING_CELL_STROKE}
      strokeDasharray={CHART_ZERO_BASELINE_DASH}
    />
  )
}

interface HeatmapRowLabelsProps {
  readonly labels: readonly string[]
  readonly cellHeight: number
}

/**
 * Hidden from screen readers because the reading of each cell already names its row. These labels
 * are HTML beside the plot, so height, line height and gap have to match the cells for a name to
 * stay level with its row.
 */
function HeatmapRowLabels({ labels, cellHeight }: HeatmapRowLabelsProps) {
  return (
    <ul aria-hidden className="grid max-w-24 shrink-0 content-start text-right" style={{ gap: HEATMAP_CELL_GAP }}>
      {labels.map((label) => (
        <li
          key={label}
          data-tip-cut
          className="truncate text-secondary type-caption"
          style={{ height: cellHeight, lineHeight: `${cellHeight}px` }}
        >
          {label}
        </li>
      ))}
    </ul>
  )
}
