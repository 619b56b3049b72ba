/*
 * Draws the workload as a table with a row for each person and a column for each week, where every
 * cell takes dropped bars. Rows and drop places arrive as separate arrays and are matched by
 * position, so they must have the same order. The cell's frame listens to the drag, while its
 * content is memoised and hands each bar to renderBar together with the id of the cell. That id is
 * what later tells the drag where a bar came from.
 */
import { memo, type ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { RAIL_PX, weekRangeLabel } from '../model/weeks'
import type { WorkloadBar, WorkloadCell, WorkloadRow } from '../model/workload-rows'
import { cellLoadText, hoursText, WORKLOAD_REDESIGN_COPY } from '../workload-copy'
import type { CellDropData, DropCells } from './drop-cells'
import { type CapacityChooser, PersonLoad, WorkloadAvatar, WorkloadMeter } from './load-parts'
import { useCellDrop } from './workload-drag'

/**
 * The head sticks to the top with a background of its own, and the cells scroll beneath it. It has
 * no data-drop-cell, so a pointer over it finds no cell.
 */
const HEAD_CLASS = 'sticky top-0 z-1 border-border border-b bg-page px-2 pt-1 pb-2 text-left align-bottom type-caption'

/** Renders a bar at its cell. The same function until something about a bar changes. */
export type RenderBar = (bar: WorkloadBar, cellId: string | null) => ReactNode

/**
 * cells[at][week] must belong to rows[at].cells[week], and weekStarts must follow the same order,
 * or bars would be dropped on another person or week than the one shown.
 */
type WorkloadGridProps = {
  readonly rows: readonly WorkloadRow[]
  readonly cells: DropCells
  readonly weekStarts: readonly string[]
  readonly currentWeekStart: string
  readonly capacity: CapacityChooser
  readonly renderBar: RenderBar
}

/** People by weeks. */
export function WorkloadV3Grid(props: WorkloadGridProps) {
  const { rows, cells, weekStarts, currentWeekStart, capacity, renderBar } = props
  return (
    <table aria-label={WORKLOAD_REDESIGN_COPY.grid} className="w-full table-fixed border-separate border-spacing-0">
      <colgroup>
        <col style={{ width: RAIL_PX }} />
        {weekStarts.map((weekStart) => (
          <col key={weekStart} />
        ))}
      </colgroup>
      <thead>
        <tr>
          <th scope="col" className={cx(HEAD_CLASS, 'pl-0 text-secondary')}>
            {WORKLOAD_REDESIGN_COPY.assignee}
          </th>
          {weekStarts.map((weekStart) => (
            <th
              key={weekStart}
              scope="col"
              className={cx(HEAD_CLASS, weekStart === currentWeekStart ? 'text-accent' : 'text-secondary')}
            >
              {weekStart === currentWeekStart && <span className="block">{WORKLOAD_REDESIGN_COPY.thisWeek}</span>}
              {weekRangeLabel(weekStart)}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row, at) => (
          <tr key={row.person.key}>
            <Rail row={row} capacity={capacity} />
            {row.cells.map((cell, week) => {
              // Without a place nothing is rendered, not even an empty td, and the cells after it
              // would move one column to the left. So both arrays need the same shape.
              const place = cells[at]?.[week]
              return (
                place && (
                  <DropCell key={cell.weekStart} place={place} over={cell.over}>
                    <Cell cell={cell} cellId={place.id} capacityHours={row.capacityHours} renderBar={renderBar} />
                  </DropCell>
                )
              )
            })}
          </tr>
        ))}
      </tbody>
    </table>
  )
}

type RailProps = { readonly row: WorkloadRow; readonly capacity: CapacityChooser }

/**
 * A null total capacity leaves only the hours as plain text, since there is nothing to measure
 * them against. Otherwise PersonLoad gets the whole row and the chooser, and the meter compares
 * the total with the capacity.
 */
function Rail({ row, capacity }: RailProps) {
  const { person, totalMs, capacityTotalHours, over } = row
  return (
    <th scope="row" className="border-divider border-b py-2.5 pr-3 text-left align-top font-normal">
      <div className="flex items-start gap-2.5">
        <span className="shrink-0 max-sm:hidden">
          <WorkloadAvatar person={person} />
        </span>
        <div className="min-w-0 grow">
          <div dir="auto" data-tip-cut className="truncate type-strong">
            {person.label}
          </div>
          {capacityTotalHours === null ? (
            <span className="text-muted tabular-nums type-caption">{hoursText(totalMs)}</span>
          ) : (
            <>
              <PersonLoad of={row} capacity={capacity} />
              <WorkloadMeter
                valueMs={totalMs}
                capacityHours={capacityTotalHours}
                over={over}
                className="mt-1 max-sm:hidden"
              />
            </>
          )}
        </div>
      </div>
    </th>
  )
}

/**
 * `over` comes from the row's data and tints the cell; `isOver`, from the kit, outlines it while
 * it is the target of a drag. Both can show at once.
 */
type DropCellProps = { readonly place: CellDropData; readonly over: boolean; readonly children: ReactNode }

/** Apart from its content, so that a step of a drag renders no bars. */
function DropCell({ place, over, children }: DropCellProps) {
  // What is left in `drop` is the data-drop-cell attribute. It has to be on this td, the node that
  // the kit gets, because the pointer's cell is looked up by it.
  const { setNodeRef, isOver, ...drop } = useCellDrop(place)
  return (
    <td
      ref={setNodeRef}
      {...drop}
      className={cx(
        'h-20 scroll-mt-12 border-divider border-b border-l p-1.5 align-top',
        over && 'bg-destructive/5',
        isOver && 'outline-2 outline-accent -outline-offset-2',
      )}
    >
      {children}
    </td>
  )
}

/**
 * These are compared one by one by memo. The id is passed as a string and not as the whole place,
 * so a rebuilt place with the same id doesn't render the bars again.
 */
type CellProps = {
  readonly cell: WorkloadCell
  readonly cellId: string
  readonly capacityHours: number | null
  readonly renderBar: RenderBar
}

/**
 * Skips rendering only while `cell` and `renderBar` keep their identity. A renderBar made anew at
 * each render would undo this for every cell.
 */
const Cell = memo(function Cell({ cell, cellId, capacityHours, renderBar }: CellProps) {
  // With a null capacity the load and its meter are both left out, and the cell holds just its
  // bars.
  const { loadMs, over, bars } = cell
  return (
    <div className="grid gap-1">
      {capacityHours !== null && (
        <div className="mb-0.5">
          <span className={cx('tabular-nums type-caption', over ? 'font-semibold text-destructive' : 'text-secondary')}>
            {cellLoadText(loadMs, capacityHours)}
          </span>
          <WorkloadMeter valueMs={loadMs} capacityHours={capacityHours} over={over} className="mt-0.5" />
        </div>
      )}
      {bars.map((bar) => renderBar(bar, cellId))}
    </div>
  )
})
