/*
 * Draws the table from revenue to profit, with a row for each line it is given and, when a Zelnor
 * budget comes along, that budget's own lines below. The figures are worked out before they get
 * here; this code decides only how a cell is drawn, through a figure text, a change chip or the
 * bare value. The compare bar in the aside belongs to the same section that the changes are
 * measured by. The one thing that can be typed here is the commissions scale, which gets its
 * editing context from `scaleCtx`.
 */
import { memo } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import type { CompareSection } from '../../months/use-compare-section'
import { ZELNOR_COMMISSIONS_SCALE_KEY } from '../../overrides/override-fields'
import { formatPlain } from '../../view/figure-texts'
import type { BoardWaterfallRow } from '../../view/leadership-board-view'
import type { BoardZelnorBudget } from '../../view/zelnor-budget'
import type { BoardValueContext } from '../cells/board-value-context'
import { FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { SourceChip } from '../cells/source-marks'
import { BoardPanel } from '../panels/board-panel'
import { ZELNOR_BUDGET_COPY } from '../panels/board-sections'
import { BoardTable, Cell } from '../panels/board-table'
import { TypedLine, ZelnorBudgetLines } from '../panels/lines'
import { CompareBar } from './compare-bar'

const WATERFALL_HEADERS = {
  service: 'Line',
  quantity: 'Count',
  revenue: 'Revenue',
  cost: 'Cost',
  margin: 'Margin',
  variance: 'Change',
}
/**
 * The order has to match the six cells of a row. The given widths add up to 510 and the table asks
 * for at least 720, which leaves 210 or more that no numeric column claims.
 */
const COLUMNS = [
  { header: WATERFALL_HEADERS.service },
  { header: WATERFALL_HEADERS.quantity, numeric: true, width: 80 },
  { header: WATERFALL_HEADERS.revenue, numeric: true, width: 120 },
  { header: WATERFALL_HEADERS.cost, numeric: true, width: 120 },
  { header: WATERFALL_HEADERS.margin, numeric: true, width: 90 },
  { header: WATERFALL_HEADERS.variance, numeric: true, width: 100 },
]

type WaterfallProps = {
  readonly rows: readonly BoardWaterfallRow[]
  readonly compare: CompareSection
  readonly compareDisabledReason: string | null
  /**
   * Decides three things together: the extra source chip, the block of lines under the table and
   * the commissions scale inside that block.
   */
  readonly zelnor?: BoardZelnorBudget | undefined
  /**
   * Goes to the commissions scale alone, so it has no effect while there is no budget.
   */
  readonly scaleCtx: BoardValueContext
}

/** From what clients pay down to the profit. */
export const Waterfall = memo(function Waterfall(props: WaterfallProps) {
  // The component is memoized, and the props are compared by identity. Rows, comparison, budget
  // and context have to stay the same objects between renders, or the whole table is drawn again.
  const { rows, compare, compareDisabledReason, zelnor, scaleCtx } = props
  const aside = (
    <>
      <CompareBar section={compare} disabledReason={compareDisabledReason} />
      <SourceChip source="model" />
      {zelnor && <SourceChip source="zelnorBudget" />}
    </>
  )
  return (
    <BoardPanel section="waterfall" aside={aside}>
      <BoardTable label="Waterfall" columns={COLUMNS} minWidth={720}>
        {rows.map((row) => (
          <tr key={row.key} data-waterfall={row.key} className={rowClass(row)}>
            <Cell className={cx(row.indent && 'pl-6 text-secondary')}>
              <span className="flex items-center gap-2">
                {row.label}
                {row.sourceIcon === 'quickbooks' && <SourceChip source="quickbooks" iconOnly label={row.label} />}
              </span>
            </Cell>
            <Cell numeric>{row.quantity}</Cell>
            <Cell numeric>
              <FigureText figure={row.revenue} />
            </Cell>
            <Cell numeric>
              <FigureText figure={row.cost} />
            </Cell>
            <Cell numeric>{row.margin}</Cell>
            <Cell numeric>
              <LeadershipChangeChip change={row.change} />
            </Cell>
          </tr>
        ))}
      </BoardTable>
      {zelnor && (
        <ZelnorBudgetLines heading={ZELNOR_BUDGET_COPY.waterfall} block={zelnor.waterfall}>
          <ZelnorCommissionsScale scalePct={zelnor.commissionsScalePct} ctx={scaleCtx} />
        </ZelnorBudgetLines>
      )}
    </BoardPanel>
  )
})

/**
 * A total is set off by a line above and below, a tint and strong type; other rows have just a
 * divider underneath.
 */
function rowClass({ total }: BoardWaterfallRow): string {
  return total ? 'border-border border-y bg-subtle type-strong' : 'border-divider border-b'
}

type ZelnorCommissionsScaleProps = { readonly scalePct: number; readonly ctx: BoardValueContext }

/**
 * The number is passed without its sign, and "%" is drawn after the field, so the text to edit is
 * a plain number: a scale of 80 is "80" in the field. The sign is hidden from screen readers,
 * which leaves the field's label to tell what the number is.
 */
function ZelnorCommissionsScale({ scalePct, ctx }: ZelnorCommissionsScaleProps) {
  return (
    <div data-zelnor-commissions-scale="">
      <TypedLine
        assumption={ZELNOR_COMMISSIONS_SCALE_KEY}
        label={ZELNOR_BUDGET_COPY.commissionsScale}
        fieldLabel={ZELNOR_BUDGET_COPY.commissionsScaleLabel}
        text={formatPlain(scalePct)}
        source="zelnorBudget"
        ctx={ctx}
        after={<span aria-hidden>%</span>}
      />
      <p className="px-2 text-secondary type-caption">{ZELNOR_BUDGET_COPY.commissionsScaleNote}</p>
    </div>
  )
}
