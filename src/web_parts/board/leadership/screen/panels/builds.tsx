/*
 * Draws the builds panel from top to bottom: the assumptions that can be typed, a table with a row
 * for each stage, and the budget sheet's block where there is one. The figures arrive ready to
 * show, so nothing is calculated here. The budget data decides two things at once, the second
 * source chip and the extra block.
 */
import { memo } from 'react'
import type { BoardBuilds } from '../../view/leadership-board-view'
import type { BoardZelnorBudget } from '../../view/zelnor-budget'
import type { BoardValueContext } from '../cells/board-value-context'
import { SourceChip } from '../cells/source-marks'
import { BoardPanel, SubHeading } from './board-panel'
import { ZELNOR_BUDGET_COPY } from './board-sections'
import { BoardTable, Cell, STRIPED_ROW_CLASS } from './board-table'
import { AssumptionLines, ZelnorBudgetLines } from './lines'

const BUILD_HEADERS = { stage: 'Stage', builds: 'Builds', revenue: 'Revenue', grossMargin: 'Gross margin' }
/**
 * The order has to match that of the cells in each stage row, since headers and cells are paired
 * by position alone.
 */
const STAGE_COLUMNS = [
  { header: BUILD_HEADERS.stage },
  { header: BUILD_HEADERS.builds, numeric: true },
  { header: BUILD_HEADERS.revenue, numeric: true },
  { header: BUILD_HEADERS.grossMargin, numeric: true },
]
/**
 * Sets the least width of the table of months: 12 months ask for 864 px, and a narrower panel
 * scrolls the table instead of squeezing the figures.
 */
const MONTH_WIDTH_PX = 72

type BuildsProps = {
  readonly builds: BoardBuilds
  readonly ctx: BoardValueContext
  readonly zelnor?: BoardZelnorBudget['builds'] | undefined
}

/**
 * With memo, the panel is drawn again only when builds, ctx or zelnor is another object, so
 * callers should keep these stable.
 */
export const Builds = memo(function Builds({ builds, ctx, zelnor }: BuildsProps) {
  const chips = (
    <>
      <SourceChip source="model" />
      {zelnor && <SourceChip source="zelnorBudget" />}
    </>
  )
  return (
    <BoardPanel section="builds" aside={chips}>
      <AssumptionLines lines={builds.inputs} ctx={ctx} />
      <BoardTable label="Stages of the builds" columns={STAGE_COLUMNS} minWidth={400}>
        {builds.stages.map(({ stage, builds: count, revenue, grossMargin }) => (
          <tr key={stage} data-stage={stage} className={STRIPED_ROW_CLASS}>
            <Cell>{stage}</Cell>
            <Cell numeric>{count}</Cell>
            <Cell numeric>{revenue}</Cell>
            <Cell numeric>{grossMargin}</Cell>
          </tr>
        ))}
      </BoardTable>
      {zelnor && (
        <ZelnorBudgetLines block={zelnor}>
          {zelnor.months.length > 0 && <ZelnorBuildMonths months={zelnor.months} />}
        </ZelnorBudgetLines>
      )}
    </BoardPanel>
  )
})

/**
 * A single row with a column for each month. The month's label is the column header as well as the
 * cell's key, so labels must differ within the list. The caller leaves this out for an empty list,
 * which would give a table without columns.
 */
function ZelnorBuildMonths({ months }: Pick<BoardZelnorBudget['builds'], 'months'>) {
  return (
    <div data-zelnor-build-months="" className="grid min-w-0 gap-2">
      <SubHeading>{ZELNOR_BUDGET_COPY.builds}</SubHeading>
      <BoardTable
        label={ZELNOR_BUDGET_COPY.builds}
        columns={months.map(({ label }) => ({ header: label, numeric: true }))}
        minWidth={months.length * MONTH_WIDTH_PX}
      >
        <tr>
          {months.map(({ label, text }) => (
            <Cell key={label} numeric>
              {text}
            </Cell>
          ))}
        </tr>
      </BoardTable>
    </div>
  )
}
