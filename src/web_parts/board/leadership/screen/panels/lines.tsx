/*
 * Supplies the rows that the panels share, in two sorts: lines with a field to type in and lines
 * that only show a figure. Assumption lines choose between the two by their key, and the typed
 * ones pass through TypedLine, which ties the field to its stored assumption and shows the
 * conflicts beneath it. The budget block combines figure lines, whatever the panel adds, and
 * notes. All edits go through the editor in the context; without one, no conflicts are shown.
 */
import { type ReactNode, useMemo, useRef } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { isAssumptionKey } from '../../model/assumptions'
import type { BoardLine } from '../../view/board-figures'
import type { ZelnorBudgetBlock } from '../../view/zelnor-budget'
import type { BoardValueContext } from '../cells/board-value-context'
import { FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { InlineConflicts } from '../cells/conflict-prompts'
import { TypedValue } from '../cells/marked-value'
import type { SourceKind } from '../cells/source-marks'
import { SubHeading } from './board-panel'

export const LINE_CLASS = 'flex min-h-9 flex-wrap items-center gap-x-3 rounded-tick px-2 py-1'
export const LINE_LABEL_CLASS = 'wrap-anywhere min-w-32 flex-1'
/** Of a number that is typed in a line. */
const NARROW_FIELD_CLASS = 'w-24'

type AssumptionLinesProps = { readonly lines: readonly BoardLine[]; readonly ctx: BoardValueContext }

export function AssumptionLines({ lines, ctx }: AssumptionLinesProps) {
  return (
    <div>
      {lines.map((line) => (
        <AssumptionLine key={line.key} line={line} ctx={ctx} />
      ))}
    </div>
  )
}

type ProductionAssumptionBlockProps = AssumptionLinesProps & { readonly heading: string }

export function ProductionAssumptionBlock({ heading, lines, ctx }: ProductionAssumptionBlockProps) {
  return (
    <div className="grid min-w-0 content-start gap-1">
      <SubHeading>{heading}</SubHeading>
      <AssumptionLines lines={lines} ctx={ctx} />
    </div>
  )
}

function AssumptionLine({ line, ctx }: { readonly line: BoardLine; readonly ctx: BoardValueContext }) {
  const { key, label, figure, disabledReason } = line
  // A line with its own reason loses the editor and shows that reason as its tip, while its
  // neighbours stay as they are. The test is against undefined, so even an empty reason disables
  // the line. Without a reason the shared ctx is passed on unchanged, which keeps its identity.
  const lineCtx = useMemo(
    () => (disabledReason === undefined ? ctx : { ...ctx, editor: null, tip: disabledReason }),
    [ctx, disabledReason],
  )
  const change = <LeadershipChangeChip change={figure.change} />
  // Only keys known as assumptions get a field; any other line shows its figure as text.
  if (isAssumptionKey(key)) {
    return (
      <TypedLine
        assumption={key}
        label={label}
        text={figure.text}
        ctx={lineCtx}
        disabledFocusable={disabledReason !== undefined}
        after={change}
      />
    )
  }
  return (
    <div data-line={key} className={LINE_CLASS}>
      <span className={LINE_LABEL_CLASS}>{label}</span>
      <FigureText figure={figure} className="pr-1.5 type-strong" />
      {change}
    </div>
  )
}

type TypedLineProps = {
  /** The key under which its changes are stored. */
  readonly assumption: string
  readonly label: string
  /** The field's name, where the label alone doesn't say enough. */
  readonly fieldLabel?: string
  readonly text: string
  readonly source?: SourceKind
  readonly ctx: BoardValueContext
  /**
   * Set for a line that is disabled for a reason of its own.
   */
  readonly disabledFocusable?: boolean
  readonly before?: ReactNode
  readonly after?: ReactNode
}

/** A number that is typed in place, with the questions that its changes led to. */
export function TypedLine(props: TypedLineProps) {
  // The field is named after the line unless it gets a name of its own, and its source counts as
  // the model unless another is given.
  const { assumption, label, fieldLabel = label, text, source = 'model', ctx, disabledFocusable = false } = props
  // Spans the row and the conflicts below it, and is handed to the conflicts as their scope. The
  // field's target and the conflicts must name the same entity, key and field, or a question would
  // belong to another value than the one typed here.
  const lineRef = useRef<HTMLDivElement>(null)
  return (
    <div ref={lineRef} data-line={assumption}>
      <div className={cx(LINE_CLASS, 'group/row')}>
        <span className={LINE_LABEL_CLASS}>{label}</span>
        {props.before}
        <TypedValue
          ctx={ctx}
          target={{ entity: 'assumption', key: assumption, field: 'value' }}
          source={source}
          text={text}
          label={fieldLabel}
          numeric
          width={NARROW_FIELD_CLASS}
          disabledFocusable={disabledFocusable}
          emptyText={ctx.emptyText}
        />
        {props.after}
      </div>
      {ctx.editor && (
        <InlineConflicts
          entity="assumption"
          rowKey={assumption}
          name={label}
          labels={{ value: label }}
          firstField="value"
          editor={ctx.editor}
          scope={lineRef}
        />
      )}
    </div>
  )
}

/** Figures that the board works out. */
export function KeyValueLines({ lines }: { readonly lines: readonly BoardLine[] }) {
  // A total gets a rule above it and strong type for the whole line, and it goes without the
  // stripe. Emphasis strengthens the figure alone.
  return (
    <div>
      {lines.map(({ key, label, figure, emphasis, total }) => (
        <div
          key={key}
          data-line={key}
          className={cx(LINE_CLASS, total ? 'mt-1 border-border border-t type-strong' : 'even:bg-subtle')}
        >
          <span className={LINE_LABEL_CLASS}>{label}</span>
          <FigureText figure={figure} className={cx((emphasis || total) && 'type-strong')} />
          <LeadershipChangeChip change={figure.change} />
        </div>
      ))}
    </div>
  )
}

type ZelnorBudgetLinesProps = {
  readonly heading?: string
  readonly block: ZelnorBudgetBlock
  readonly children?: ReactNode
}

/** What the budget sheet adds to a panel. */
export function ZelnorBudgetLines({ heading, block, children }: ZelnorBudgetLinesProps) {
  // The panel's own content stands between the lines and the notes, so the notes close the block
  // even when children are given.
  return (
    <div data-zelnor-budget="" className="grid min-w-0 gap-2">
      {heading && <SubHeading>{heading}</SubHeading>}
      <KeyValueLines lines={block.lines} />
      {children}
      <ZelnorBudgetNotes notes={block.notes} />
    </div>
  )
}

export function ZelnorBudgetNotes({ notes }: { readonly notes: readonly string[] }) {
  // Without this, an empty list would still take up a gap in the surrounding grid.
  if (notes.length === 0) return null
  // Equal notes are shown once, at their first place: A, B, A becomes A, B. This also keeps the
  // keys unique, as each note is its own key.
  return (
    <ul className="grid gap-1 text-secondary">
      {[...new Set(notes)].map((note) => (
        <li key={note} className="measure wrap-anywhere">
          {note}
        </li>
      ))}
    </ul>
  )
}
