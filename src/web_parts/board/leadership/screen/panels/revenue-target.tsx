/*
 * Draws the revenue target: a slider for the aimed margin beside today's margin, then the lines
 * that follow from the target, then the budget sheet's margins where there are any. The slider,
 * the marks and the conflicts all address the same assumption cell, so they speak of one stored
 * value. The large figure comes from the target in the props, whereas the slider also gets the
 * saved value, which the editor supplies when there is one.
 */
import { memo, useRef } from 'react'
import type { OverrideTarget } from '../../overrides/leadership-override'
import type { BoardTarget } from '../../view/leadership-board-view'
import type { BoardZelnorBudget } from '../../view/zelnor-budget'
import { type BoardValueContext, markAt } from '../cells/board-value-context'
import { CellMarks } from '../cells/cell-marks'
import { FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { InlineConflicts } from '../cells/conflict-prompts'
import { focusIn } from '../cells/find-cells'
import { SourceChip } from '../cells/source-marks'
import { BoardPanel } from './board-panel'
import { ZELNOR_BUDGET_COPY } from './board-sections'
import { KeyValueLines, ZelnorBudgetLines } from './lines'
import { TARGET_MARGIN_LABEL, TargetSlider } from './target-slider'

const TARGET_TODAY_LABEL = 'Operating margin today'
const TARGET_MARGIN_KEY = 'targetOperatingMarginPct'
/**
 * Shared by the lookup of the saved value, the marks and the slider. Its field name is also
 * written to the data-field attribute around the slider, and focusIn gets the same name, so the
 * two have to stay equal.
 */
const MARGIN_CELL: OverrideTarget = { entity: 'assumption', key: TARGET_MARGIN_KEY, field: 'value' }

type LeadershipRevenueTargetProps = {
  readonly target: BoardTarget
  readonly ctx: BoardValueContext
  readonly zelnor?: BoardZelnorBudget['margins'] | undefined
  /**
   * Replaces the usual label of today's margin on boards where that wording doesn't fit.
   */
  readonly todayLabel?: string
}

/** The margin that the agency aims at, and the revenue that it takes. */
export const LeadershipRevenueTarget = memo(function LeadershipRevenueTarget({
  target,
  ctx,
  zelnor,
  todayLabel = TARGET_TODAY_LABEL,
}: LeadershipRevenueTargetProps) {
  const { editor, tip } = ctx
  // Covers the block of the aimed margin alone. After a choice in the marks, the focus is sent to
  // the margin's field inside it, and the conflicts use it as their scope too.
  const scope = useRef<HTMLDivElement>(null)
  // With an editor, this is what the editor shows for the cell; on a board that can't be edited,
  // it is the figure's own value. Only a number reaches the slider: text or an empty value is
  // passed on as null.
  const saved = editor ? editor.shown(MARGIN_CELL) : target.targetMargin.value
  // The second chip appears under the same condition as the budget block at the end of the panel.
  const chips = (
    <>
      <SourceChip source="model" />
      {zelnor && <SourceChip source="zelnorBudget" />}
    </>
  )
  return (
    <BoardPanel section="target" aside={chips}>
      <div className="grid gap-x-8 gap-y-4 border-border border-b pb-4 @2xl:grid-cols-2">
        <div ref={scope} className="grid min-w-0 content-start gap-1">
          <div className="flex flex-wrap items-center gap-x-2">
            <span className="min-w-32 flex-1 text-secondary">{TARGET_MARGIN_LABEL}</span>
            <FigureText figure={target.targetMargin} className="type-title" />
            <CellMarks
              source="model"
              mark={markAt(ctx, MARGIN_CELL)}
              target={MARGIN_CELL}
              editor={editor}
              afterChoice={() => void focusIn(scope.current, MARGIN_CELL.field)}
            />
          </div>
          <div data-field={MARGIN_CELL.field}>
            <TargetSlider
              margin={target.targetMargin}
              saved={typeof saved === 'number' ? saved : null}
              cell={MARGIN_CELL}
              editor={editor}
              tip={tip}
            />
          </div>
          <LeadershipChangeChip change={target.targetMargin.change} className="justify-self-start text-left!" />
          {editor && (
            <InlineConflicts
              entity="assumption"
              rowKey={TARGET_MARGIN_KEY}
              name={TARGET_MARGIN_LABEL}
              labels={{ value: TARGET_MARGIN_LABEL }}
              firstField="value"
              editor={editor}
              scope={scope}
            />
          )}
        </div>
        <div className="flex items-start justify-between gap-x-3">
          <span className="text-secondary">{todayLabel}</span>
          <FigureText figure={target.today} className="type-title" />
        </div>
      </div>
      <KeyValueLines lines={target.lines} />
      {zelnor && (
        <ZelnorBudgetLines heading={ZELNOR_BUDGET_COPY.margins} block={zelnor}>
          {zelnor.basisNote !== null && (
            <p data-zelnor-basis-note="" className="measure wrap-anywhere text-secondary type-caption">
              {zelnor.basisNote}
            </p>
          )}
        </ZelnorBudgetLines>
      )}
    </BoardPanel>
  )
})
