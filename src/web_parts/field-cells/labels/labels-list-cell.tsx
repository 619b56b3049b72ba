/*
 * Shows a task's tags on one line, with those that don't fit gathered under a count that opens the
 * picker. The stored value becomes chips, their labels go to the overflow hook, and its
 * visibleCount splits the row. Two writers change the same selection: the picker through the
 * shared write state, and the chip editor's removal through useRowWrites. The hooks of the latter
 * tie them together, so that one builds on what the other saved before the host hands the value
 * back. Changed options are shown from local state while a refresh is requested.
 */
import { useMemo, useRef, useState } from 'react'
import type { FieldOption } from '../../../bridge/tasks/field-config'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'
import { useLatest } from '../../../renderer/shared/use-latest'
import { webRefresh } from '../../../renderer/shared/web/web-signals'
import { log } from '../custom/cell-edit'
import { CellError } from '../custom/cell-error'
import { LabelChipEditor } from './label-chip-editor'
import { LABEL_CHIP_MAX_PX, useLabelChipOverflow } from './label-chip-overflow'
import { presetForColorOrFallback } from './label-colors'
import { LabelPicker } from './label-picker'
import type { LabelsCellProps } from './labels-cell'
import { type Selection, useLabelWriteState, useStoredSelection, withTag } from './use-label-write-state'

const LABEL_REMOVE_BUSY_REASON = 'Wait until the tags are saved.'
const MORE = (count: number, name: string) => `${count} more in ${name}`
const ADD_WIDTH_PX = 28
/** As high as a touch target, in a row that may be lower. */
const TARGET_CLASS = '-my-2 flex min-h-11 min-w-11 items-center'

/** The tags of a task on one line. */
export function LabelsListCell({ field: given, value: raw, onChange, disabled = false, ...rest }: LabelsCellProps) {
  // `over` is the options array the patch was made on. Compared by reference below, it makes a
  // patch lapse as soon as the host passes another array.
  const [patched, setPatched] = useState<{ readonly options: readonly FieldOption[]; readonly over: unknown }>()
  // Kept after closing, so that the editor stays mounted with open set to false.
  const [edited, setEdited] = useState<{ readonly option: FieldOption; readonly isOpen: boolean }>()
  const [isPickerOpen, setPickerOpen] = useState(false)
  const [isSavingTags, setSavingTags] = useState(false)
  const chipRef = useRef<HTMLElement>(null)
  const addRef = useRef<HTMLButtonElement>(null)

  /** Newly saved options count until the host hands in others. */
  const field = useMemo(() => {
    if (!patched || patched.over !== given.config.options) return given
    return { ...given, config: { ...given.config, options: patched.options } }
  }, [given, patched])
  const { value: stored, error } = useStoredSelection(raw)
  const row = useRowWrites(stored, onChange)
  // Through the row's hooks, commits made here are reported to the row, and latestStored asks the
  // row first.
  const writes = useLabelWriteState({ field, stored, onChange, ...row.hooks })
  const { mergedOptions } = writes

  const chips = useMemo(
    () => (stored ?? []).map((value) => mergedOptions.find((one) => one.value === value) ?? { value, label: value }),
    [stored, mergedOptions],
  )
  const labels = useMemo(() => chips.map(({ label }) => label), [chips])
  // A disabled row has no add button, so no width is held back for one.
  const overflow = useLabelChipOverflow(labels, disabled ? 0 : ADD_WIDTH_PX)
  if (error) return <CellError message={error} />

  const isBusy = row.isBusy || writes.pending
  function keepOptions(options?: readonly FieldOption[]) {
    // Called without options, it just asks for a refresh.
    if (options) setPatched({ options, over: given.config.options })
    webRefresh()
  }
  // The only tag on a narrow line is cut short, so that what follows it stays in reach.
  const tagClass = cx(TARGET_CLASS, overflow.visibleCount > 1 && 'shrink-0')
  // With five tags and room for three, this names the fourth and fifth.
  const hidden = labels.slice(overflow.visibleCount).join(', ')
  return (
    <span ref={overflow.containerRef} className="flex w-0 min-w-0 grow items-center gap-1">
      {chips.slice(0, overflow.visibleCount).map((option) =>
        disabled ? (
          <span key={option.value} data-tip={option.label} className={tagClass}>
            <Chip option={option} />
          </span>
        ) : (
          <button
            key={option.value}
            type="button"
            aria-haspopup="dialog"
            data-tip={option.label}
            data-testid={`labels-list-chip-${option.value}`}
            className={cx(tagClass, 'rounded-control -outline-offset-2 unusable:cursor-not-allowed')}
            {...(isBusy && heldBack(LABEL_REMOVE_BUSY_REASON))}
            onClick={({ currentTarget }) => {
              if (isBusy) return
              // One ref serves the whole row: the editor is anchored to the chip clicked last.
              chipRef.current = currentTarget
              setEdited({ option, isOpen: true })
            }}
          >
            <Chip option={option} />
          </button>
        ),
      )}
      {overflow.overflowCount > 0 &&
        (disabled ? (
          <span data-tip={hidden} className={cx(TARGET_CLASS, 'shrink-0')}>
            <span className="sr-only">{hidden}</span>
            <span aria-hidden className="text-secondary type-caption">
              +{overflow.overflowCount}
            </span>
          </span>
        ) : (
          <button
            type="button"
            aria-label={MORE(overflow.overflowCount, field.name)}
            data-tip={hidden}
            onClick={() => setPickerOpen(true)}
            className={cx(
              TARGET_CLASS,
              'shrink-0 justify-center rounded-control text-secondary -outline-offset-2 type-caption',
            )}
          >
            +{overflow.overflowCount}
          </button>
        ))}
      {!disabled && (
        <LabelPicker
          {...{ field, stored, writes }}
          {...rest}
          triggerRef={addRef}
          open={isPickerOpen}
          onOpenChange={setPickerOpen}
          hostBusy={row.isBusy || isSavingTags}
          onOptionsChanged={keepOptions}
        />
      )}
      {edited && (
        <LabelChipEditor
          key={edited.option.value}
          open={edited.isOpen}
          onClose={() => setEdited({ ...edited, isOpen: false })}
          anchorRef={chipRef}
          fieldId={field.id}
          option={mergedOptions.find(({ value }) => value === edited.option.value) ?? edited.option}
          options={mergedOptions}
          onOptionsPatched={keepOptions}
          onRemoveFromTask={() => {
            addRef.current?.focus() // The chip goes.
            // latestStored includes a selection that was saved but not yet handed back. With ['a']
            // in the props and ['a', 'b'] just committed, removing a writes ['b'], and b isn't
            // lost.
            void row.removeFromTask(edited.option.value, writes.latestStored(), mergedOptions)
          }}
          busy={isBusy}
          busyReason={LABEL_REMOVE_BUSY_REASON}
          onPendingChange={setSavingTags}
          onStale={webRefresh}
        />
      )}
    </span>
  )
}

function Chip({ option: { label, color } }: { readonly option: FieldOption }) {
  return (
    <span
      dir="auto"
      style={{ maxWidth: LABEL_CHIP_MAX_PX }}
      className={cx('truncate rounded-full px-2 py-0.5 type-caption', presetForColorOrFallback(color).chipClassName)}
    >
      {label}
    </span>
  )
}

/** The row's own writes: it takes tags off the task. The picker waits for them, and builds on what they left. */
function useRowWrites(stored: Selection, onChange: (next: Selection) => unknown) {
  const [isBusy, setBusy] = useState(false)
  const latest = useLatest(stored)
  /** Holds until the host hands in another selection. */
  const newest = useRef<{ readonly selection: Selection; readonly over: Selection } | null>(null)
  const writing = useRef<Promise<unknown>>(Promise.resolve())

  async function removeFromTask(value: string, selection: Selection, options: readonly FieldOption[]) {
    // Does nothing during another removal, or when the tag is already off.
    if (isBusy || !selection?.includes(value)) return
    const before = newest.current
    // Taking off the last tag gives null, not an empty array.
    const next = withTag(selection, value, false, options)
    // Set before the save is answered, so that the picker already builds on the removal; `before`
    // is put back if it fails.
    newest.current = { selection: next, over: stored }
    setBusy(true)
    // The async wrapper turns a plain return value or a synchronous throw into a promise, so the
    // try below handles both.
    const write = (async () => onChange(next))()
    // This promise doesn't reject: whoever waits for it goes on after a failed removal too, and
    // the failure itself is handled below.
    writing.current = write.catch(() => {})
    try {
      // Just false counts as a refusal. A host that answers nothing has its removal kept.
      if ((await write) === false) newest.current = before
    } catch (error) {
      newest.current = before
      log.warn('field_cell.label_remove_failed', { error: String(error) })
    } finally {
      setBusy(false)
    }
  }
  // Made once. The functions read refs, so they see current values although the object stays the
  // same.
  const [hooks] = useState(() => ({
    waitForHost: () => writing.current,
    // Undefined means that the row has nothing newer, while null is a real answer: no tags.
    readStored: () => (newest.current?.over === latest.current ? newest.current?.selection : undefined),
    onCommitted(selection: Selection) {
      newest.current = { selection, over: latest.current }
    },
  }))
  return { isBusy, removeFromTask, hooks }
}
