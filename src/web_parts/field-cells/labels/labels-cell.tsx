/*
 * Draws a labels field as a group of toggle chips, with a text box for new tags when creating is
 * allowed. The stored value and the field's options meet in the shared write state; a click goes
 * through toggleTag and a typed name through addTag, and both end in its commit. Its pending flag
 * holds back chips and box alike while a write runs. The refusal text also lives there, so that a
 * successful toggle can clear what a failed addition left, while the typed draft belongs to the
 * box.
 */
import { type KeyboardEvent, useState } from 'react'
import type { FieldOption } from '../../../bridge/tasks/field-config'
import { cx } from '../../../renderer/shared/cx'
import { isEnter, takesEscape } from '../../../renderer/shared/fields/typing-keys'
import { lateNoteFromHere, withSubject } from '../../../renderer/shared/navigation/late-notes'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import type { CellProps } from '../custom/cell-edit'
import { CellError, WithRefusal } from '../custom/cell-error'
import { optionInk } from '../option-values'
import { type AddedTag, addTag, toggleTag, useLabelWriteState, useStoredSelection } from './use-label-write-state'

/**
 * The new option stays among the merged options after the failed save, so its chip is there to be
 * selected.
 */
const LABEL_ASSIGN_FAILED_COPY = 'The tag was created, but couldn’t be added to the task. Select it to try again.'
const LABELS_COPY = {
  none: 'No options',
  add: 'Add tag',
  adding: 'Adding…',
  addTo: (name: string) => `Add a tag to ${name}`,
  failed: "Couldn't add option",
}

export type LabelsCellProps = CellProps & {
  /** Creates an option of the field. */
  readonly onCreateOption?: (label: string, options: readonly FieldOption[]) => Promise<FieldOption>
}

/** All tags of a field, each of which can be switched on and off. */
export function LabelsCell({ field, value: raw, onChange, disabled = false, onCreateOption }: LabelsCellProps) {
  const { value: stored, error } = useStoredSelection(raw)
  const writes = useLabelWriteState({ field, stored, onChange })
  const { mergedOptions, pending, createError, setCreateError } = writes
  if (error) return <CellError message={error} />

  // A tag whose option was deleted can still be taken off.
  const deleted = (stored ?? []).filter((value) => !mergedOptions.some((option) => option.value === value))
  // Deleted tags come last and show their raw value. With options a and b and ['x', 'a'] stored,
  // the chips are a, b, x; switching b on then saves ['a', 'b'], since withTag drops x along the
  // way.
  const shown = [...mergedOptions, ...deleted.map((value): FieldOption => ({ value, label: value }))]
  const canAdd = !disabled && onCreateOption !== undefined
  if (shown.length === 0 && !canAdd) return <span className="px-1.5 text-muted italic">{LABELS_COPY.none}</span>

  async function toggle(value: string, isOn: boolean) {
    // A failed toggle leaves the message of an earlier addition standing; it is cleared once the
    // tag is on or off as asked.
    if (!pending && (await toggleTag(writes, value, isOn))) setCreateError(null)
  }
  async function add(name: string): Promise<AddedTag> {
    if (!onCreateOption || pending) return { ok: false }
    const options = { create: onCreateOption, assignFailed: () => LABEL_ASSIGN_FAILED_COPY }
    // addTag doesn't queue itself, unlike toggleTag. One turn covers creating the option and
    // saving the selection, so pending stays true across both.
    return writes.runExclusive(() => addTag(writes, name, options))
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: it stands in a table's cell.
    <div role="group" aria-label={field.name} className="flex min-w-0 flex-wrap items-center gap-1 py-0.5">
      {shown.map((option) => {
        const selected = stored?.includes(option.value) ?? false
        return (
          <ToggleChip
            key={option.value}
            {...{ option, selected, disabled }}
            waiting={pending}
            onToggle={() => void toggle(option.value, !selected)}
          />
        )
      })}
      {canAdd && (
        <AddOptionInput
          fieldName={field.name}
          pending={pending}
          error={createError}
          onErrorChange={setCreateError}
          onSubmit={add}
        />
      )}
    </div>
  )
}

type ToggleChipProps = {
  readonly option: FieldOption
  readonly selected: boolean
  readonly disabled: boolean
  /** A write is under way. The chip keeps the focus, and does nothing. */
  readonly waiting: boolean
  readonly onToggle: () => void
}

function ToggleChip({ option, selected, disabled, waiting, onToggle }: ToggleChipProps) {
  // Without an ink the classes below give the colours; with one, the inline style overrides them.
  const ink = optionInk(option.color)
  const inked = selected ? { background: ink, color: 'var(--on-dark)' } : { borderColor: ink, color: ink }
  return (
    <button
      type="button"
      aria-pressed={selected}
      disabled={disabled}
      aria-disabled={waiting || undefined}
      onClick={() => !waiting && onToggle()}
      style={ink ? inked : undefined}
      className={cx(
        'touch-target min-h-6 max-w-full truncate rounded-full border px-2 type-caption unusable:cursor-not-allowed unusable:opacity-60',
        selected ? 'border-transparent bg-dark text-on-dark' : 'border-border text-secondary usable:hover:bg-hover',
      )}
    >
      {option.label}
    </button>
  )
}

type AddOptionInputProps = {
  readonly fieldName: string
  readonly pending: boolean
  readonly error: string | null
  readonly onErrorChange: (error: string | null) => void
  readonly onSubmit: (text: string) => Promise<AddedTag>
}

/** Keeps what is typed while a tag is being added. */
function AddOptionInput({ fieldName, pending, error, onErrorChange, onSubmit }: AddOptionInputProps) {
  const [draft, setDraft] = useState('')
  const isMounted = useIsMounted()

  async function submit() {
    const text = draft.trim()
    // Enter during a write is ignored and the name stays in the box, so it has to be pressed again
    // afterwards.
    if (text === '' || pending) return
    onErrorChange(null)
    // Has to be taken before the wait: by the time the answer comes, the box may be gone.
    const noteLater = lateNoteFromHere()
    const added = await onSubmit(text)
    // The updater sees the newest text, where draft is still that of the submit. After submitting
    // Gamma, a Delta typed meanwhile survives, and an unchanged Gamma is cleared.
    if (added.ok) return setDraft((now) => (now.trim() === text ? '' : now))
    const message = added.error ?? LABELS_COPY.failed
    if (isMounted.current) onErrorChange(message)
    else noteLater(withSubject(message, text))
  }
  function onKeyDown(event: KeyboardEvent) {
    if (isEnter(event)) {
      event.preventDefault()
      void submit()
    } else if (takesEscape(event)) {
      // An addition already sent isn't called off; this empties the box and its message.
      setDraft('')
      onErrorChange(null)
    }
  }
  return (
    <WithRefusal refusal={error} className="grow-0!">
      <input
        type="text"
        dir="auto"
        autoComplete="off"
        aria-label={LABELS_COPY.addTo(fieldName)}
        aria-invalid={error ? true : undefined}
        placeholder={pending ? LABELS_COPY.adding : LABELS_COPY.add}
        value={draft}
        onChange={({ target }) => {
          setDraft(target.value)
          onErrorChange(null)
        }}
        onKeyDown={onKeyDown}
        className="field-sizing-content min-h-6 min-w-18 max-w-40 rounded-full border border-edge border-dashed bg-transparent px-2 text-primary outline-hidden type-caption placeholder:text-muted focus:border-primary aria-invalid:border-destructive any-pointer-coarse:min-h-11"
      />
    </WithRefusal>
  )
}
