/*
 * Shows the open conflicts of a row, with two buttons on each that settle it through the editor.
 * The variants for a table row and for a line or card ask the editor for conflicts by entity and
 * row key, and draw nothing when there are none. A choice goes to the editor first; then the focus
 * moves to the control that the conflict was about, as the pressed button may go away with its
 * prompt. That control is looked up in the DOM at that moment, from the neighbouring table row or
 * from `scope`.
 */
import { type ReactNode, type Ref, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import type { BoardEditor, CellPrompt } from '../../editing/board-editor'
import type { ConflictChoice } from '../../editing/create-conflict-choices'
import { type OverrideEntity, type OverrideTarget, targetIdOf } from '../../overrides/leadership-override'
import { CONFLICT_CHIP_LABEL, ConflictIcon } from './cell-marks'
import { ChoiceButtons } from './choice-buttons'
import { focusIn, ownField, TABLE_SCROLL } from './find-cells'

const KEEP_THEIRS_LABEL = 'Keep theirs'
const USE_MINE_LABEL = 'Use mine'

type FieldLabels = Readonly<Record<string, string>>

type ConflictPromptProps = {
  readonly editor: BoardEditor
  readonly target: OverrideTarget
  readonly sentence: string
  readonly heading?: string
  readonly afterChoice?: (choice: ConflictChoice) => void
}

/** Asks whose value should stand, after a save met somebody else's newer change. */
export function ConflictPrompt({ editor, target, sentence, heading, afterChoice }: ConflictPromptProps) {
  const choose = (choice: ConflictChoice) => () => {
    editor.resolveConflict(target, choice)
    afterChoice?.(choice)
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for the fields of a form.
    <div
      role="group"
      aria-label={CONFLICT_CHIP_LABEL}
      data-conflict-for={targetIdOf(target)}
      className="tone-amber flex flex-wrap items-center gap-x-3 gap-y-2 rounded-control px-3 py-2 text-left"
    >
      <ConflictIcon size={14} className="shrink-0" />
      <p className="wrap-anywhere min-w-40 flex-1 text-primary">
        {heading && <span className="type-strong">{heading}: </span>}
        {sentence}
      </p>
      <ChoiceButtons
        actions={[
          { label: KEEP_THEIRS_LABEL, primary: true, onChoose: choose('theirs') },
          { label: USE_MINE_LABEL, primary: false, onChoose: choose('mine') },
        ]}
      />
    </div>
  )
}

type PromptsProps = {
  readonly conflicts: readonly CellPrompt[]
  readonly editor: BoardEditor
  readonly labels: FieldLabels
  /** Heads a conflict on the row as a whole. */
  readonly name: string
  /**
   * Runs after either choice, and isn't told which one it was.
   */
  readonly focusValue: (target: OverrideTarget) => void
}

function Prompts({ conflicts, editor, labels, name, focusValue }: PromptsProps) {
  // The own-property check keeps a field name such as `constructor` from finding something
  // inherited. A missing or empty label falls back to `name`: with labels `{ rate: 'Rate' }`, a
  // conflict on `rate` is headed "Rate" and one on `added` is headed by the row's name.
  return conflicts.map(({ target, sentence }) => (
    <ConflictPrompt
      key={targetIdOf(target)}
      editor={editor}
      target={target}
      sentence={sentence}
      heading={(Object.hasOwn(labels, target.field) && labels[target.field]) || name}
      afterChoice={() => focusValue(target)}
    />
  ))
}

type RowConflictsProps = {
  readonly entity: OverrideEntity
  readonly rowKey: string
  readonly name: string
  readonly labels: FieldLabels
  /** Takes the focus after a conflict on the whole row. */
  readonly firstField: string
  readonly editor: BoardEditor
}

/** The conflicts of a row, in a table row of their own right under it. */
export function TableRowConflicts({ columns, ...row }: RowConflictsProps & { readonly columns: number }) {
  const { entity, rowKey, name, labels, firstField, editor } = row
  // Points at the conflict row, not at the row with the cells. The cells are reached through
  // `previousElementSibling`, so nothing may be rendered between the two rows: `focusIn` would
  // then search the wrong one and, finding no such field, leave the focus alone.
  const rowRef = useRef<HTMLTableRowElement>(null)
  return (
    <ConflictRow
      rowRef={rowRef}
      attributes={{ 'data-conflicts-for': `${entity}|${rowKey}` }}
      conflicts={editor.conflictsOn(entity, rowKey)}
      focusValue={(target) => void focusIn(rowRef.current?.previousElementSibling, ownField(target, firstField))}
      {...{ editor, name, labels, columns }}
    />
  )
}

type ConflictRowProps = PromptsProps & {
  readonly rowRef: Ref<HTMLTableRowElement>
  readonly attributes: Readonly<Record<`data-${string}`, string>>
  readonly columns: number
}

export function ConflictRow({ rowRef, attributes, columns, ...prompts }: ConflictRowProps) {
  // Without this, a row without conflicts would still add an empty, padded table row.
  if (prompts.conflicts.length === 0) return null
  return (
    <tr ref={rowRef} {...attributes}>
      <td colSpan={columns} className="px-2 pb-2">
        <VisibleWidth>
          <Prompts {...prompts} />
        </VisibleWidth>
      </td>
    </tr>
  )
}

/** The conflicts of a line or a card, under it. `scope` is the element that holds its fields. */
export function InlineConflicts({
  scope,
  ...row
}: RowConflictsProps & { readonly scope: RefObject<HTMLElement | null> }) {
  const { entity, rowKey, name, labels, firstField, editor } = row
  const conflicts = editor.conflictsOn(entity, rowKey)
  if (conflicts.length === 0) return null
  // `scope.current` is read when a choice is made, because the ref may not be set yet during the
  // first render.
  const focusValue = (target: OverrideTarget) => void focusIn(scope.current, ownField(target, firstField))
  return (
    <div data-conflicts-for={`${entity}|${rowKey}`} className="grid gap-2 py-2">
      <Prompts {...{ conflicts, editor, labels, name, focusValue }} />
    </div>
  )
}

/** What the cell's padding takes on both sides. */
const VISIBLE_INSET = 16

/** Stays in the visible part of a table that scrolls sideways. */
function VisibleWidth({ children }: { readonly children: ReactNode }) {
  const ref = useRef<HTMLDivElement>(null)
  // Undefined until measured, and for good outside a scrolling table, which leaves the width
  // unlimited.
  const [maxWidth, setMaxWidth] = useState<number>()
  // A layout effect measures before the browser paints, so the prompts don't flash at the full
  // width of the table.
  useLayoutEffect(() => {
    const box = ref.current?.closest(TABLE_SCROLL)
    if (!box) return
    // A box with a `clientWidth` of 800 gives 784. One narrower than the inset gives 0, as CSS
    // ignores a negative `max-width`.
    const measure = () => setMaxWidth(Math.max(0, box.clientWidth - VISIBLE_INSET))
    measure()
    if (typeof ResizeObserver === 'undefined') return // As in unit tests.
    const sizes = new ResizeObserver(measure)
    sizes.observe(box)
    return () => sizes.disconnect()
  }, [])
  return (
    <div ref={ref} style={{ maxWidth }} className="sticky left-2 grid gap-2">
      {children}
    </div>
  )
}
