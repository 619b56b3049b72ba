import { type ReactNode, useRef } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { DisabledInput, DisabledSelect } from '../../controls/read-only-controls'
import { readTypedValue } from '../../editing/typed-values'
import { type OverrideTarget, targetIdOf } from '../../overrides/leadership-override'
import { type BoardValueContext, markAt } from './board-value-context'
import type { Option } from './cell-look'
import { CellMarks } from './cell-marks'
import { EditableField } from './editable-field'
import { EditableSelect } from './editable-select'
import { focusControlIn } from './find-cells'
import type { SourceKind } from './source-marks'
import { groupShownFigure } from './typed-drafts'

type CellProps = {
  readonly ctx: BoardValueContext
  readonly target: OverrideTarget
  readonly source: SourceKind
  /** Stands behind the marks. */
  readonly after?: ReactNode
}

type MarkedValueProps = CellProps & {
  readonly className?: string | undefined
  readonly children: (changed: boolean) => ReactNode
}

/** A cell: its control, then the marks that say where its value comes from. */
function MarkedValue({ ctx, target, source, className, after, children }: MarkedValueProps) {
  const ref = useRef<HTMLDivElement>(null)
  const mark = markAt(ctx, target)
  const isChanged = mark?.state === 'applied'
  return (
    <div ref={ref} data-field={target.field} className={cx('relative flex min-w-0 items-start gap-0.5', className)}>
      {children(isChanged)}
      <span className="flex min-h-7 shrink-0 items-center any-pointer-coarse:min-h-11">
        <CellMarks
          source={source}
          mark={mark}
          target={target}
          editor={ctx.editor}
          afterChoice={() => void focusControlIn(ref.current)}
        />
      </span>
      {after}
      {isChanged && (
        <span
          aria-hidden
          className={cx('absolute inset-y-1 left-0 w-0.5 rounded-full', ctx.editor ? 'bg-accent' : 'bg-edge')}
        />
      )}
    </div>
  )
}

type TypedValueProps = CellProps & {
  /** As the board shows the value. */
  readonly text: string
  readonly label: string
  readonly numeric?: boolean
  /** A read-only amount loses its "$", where the column's header says it. */
  readonly grouped?: boolean
  /** A class with a fixed width. Without it a text fills its cell. */
  readonly width?: string
  readonly cellClassName?: string
  /** Asks for the focus. */
  readonly focus?: { readonly select: boolean } | null
  readonly emptyText?: string | undefined
  /** Lets the keyboard reach the reason why the value can't be changed. */
  readonly disabledFocusable?: boolean
}

/** No wider than the number, so that its marks stand beside it and not beside the column before. */
const NUMBER_WIDTH = 'field-sizing-content min-w-16 max-w-full'

/** A cell whose value is typed. */
export function TypedValue(props: TypedValueProps) {
  const { ctx, target, text, label, numeric = false, grouped = false, focus = null, emptyText } = props
  const { width = numeric ? NUMBER_WIDTH : undefined } = props
  const { editor } = ctx
  const fill = width === undefined
  return (
    <MarkedValue
      ctx={ctx}
      target={target}
      source={props.source}
      after={props.after}
      // The figures of a column stay in line, however many marks there are.
      className={cx(numeric && 'flex-row-reverse justify-start', props.cellClassName)}
    >
      {(changed) => {
        if (!editor) {
          return (
            <DisabledInput
              value={grouped ? groupShownFigure(text) : text}
              label={label}
              numeric={numeric}
              readFirst
              fill={fill}
              focusable={props.disabledFocusable ?? false}
              className={width}
              tip={ctx.tip}
            />
          )
        }
        const shown = editor.shown(target)
        return (
          <EditableField
            value={typeof shown === 'number' || typeof shown === 'string' ? shown : null}
            label={label}
            numeric={numeric}
            check={(draft) => readTypedValue(target, draft, numeric)}
            fill={fill}
            changed={changed}
            className={width}
            autoFocus={focus !== null}
            selectOnFocus={focus?.select ?? false}
            emptyText={emptyText}
            grouped={numeric}
            onFocused={focus ? editor.focusDone : undefined}
            onBegin={() => editor.begin(target)}
            onCancel={() => editor.cancel(target)}
            onCommit={(value) => editor.commit(target, value)}
            resetKey={editor.draftResetsOf(target)}
            promptId={targetIdOf(target)}
          />
        )
      }}
    </MarkedValue>
  )
}

type PickedTargetValueProps = CellProps & {
  readonly text: string
  readonly label: string
  readonly options: readonly Option[]
  /** Shown in place of the editor's value. */
  readonly computedValue?: string
  readonly placeholder?: string | undefined
  /** Turns the picked option into the value that is saved. */
  readonly toValue?: (picked: string) => unknown
}

/** A cell whose value is picked from a list. */
export function PickedTargetValue(props: PickedTargetValueProps) {
  const { ctx, target, source, after, text, label, options, computedValue, placeholder, toValue } = props
  const { editor } = ctx
  return (
    <MarkedValue {...{ ctx, target, source, after }}>
      {(changed) =>
        editor ? (
          <EditableSelect
            value={computedValue ?? String(editor.shown(target) ?? '')}
            label={label}
            options={options}
            changed={changed}
            placeholder={placeholder}
            onBegin={() => editor.begin(target)}
            onCancel={() => editor.cancel(target)}
            onCommit={(picked) => void editor.commit(target, toValue ? toValue(picked) : picked)}
            resetKey={editor.draftResetsOf(target)}
            promptId={targetIdOf(target)}
          />
        ) : (
          <DisabledSelect value={text} label={label} readFirst fill tip={ctx.tip} />
        )
      }
    </MarkedValue>
  )
}
