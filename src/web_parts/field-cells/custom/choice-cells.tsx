// The cells whose value is picked: a day, one of a few options, a person.
import { useEffect, useRef, useState } from 'react'
import { readFieldOptions } from '../../../bridge/tasks/field-config'
import { validateFieldValue } from '../../../bridge/tasks/field-value-rules'
import { readPersonValue, readStringValue, UNREADABLE } from '../../../bridge/tasks/field-values'
import { cx } from '../../../renderer/shared/cx'
import { toDateInputValue } from '../../../renderer/shared/dates/day-text'
import { useLatest } from '../../../renderer/shared/use-latest'
import { FoundationSelect } from '../../kit/controls/foundation-fields'
import { DateLabel } from '../../kit/dates/date-label'
import { DatePicker } from '../date-picker'
import { optionInk } from '../option-values'
import { PersonPicker, usePersonRoster } from '../person-picker'
import { UNASSIGNED_LABEL, XeluAssigneeCell } from '../task-assignee-cell'
import { type CellProps, log } from './cell-edit'
import { CellError, WithRefusal } from './cell-error'

const NONE = '—'

type PickerCellProps = CellProps & {
  /** Opens the picker as soon as the cell shows. */
  readonly openPicker?: boolean
}

/**
 * The refusal is kept here and not in the picker, which only reports the picked day. A stored
 * value of the wrong type replaces the whole cell with its error. A text that gives no day still
 * gets the picker, with the error under it, so that it can be replaced or cleared.
 */
export function DateCell({ field, value: raw, onChange, disabled = false, openPicker }: PickerCellProps) {
  const [refusal, setRefusal] = useState<string | null>(null)
  const { value, error } = readStringValue(field, raw)
  if (error) return <CellError message={error} />

  // Null stands both for an empty field and for a text that toDateInputValue can make no day of.
  const storedDay = toDateInputValue(value) || null
  if (disabled) {
    return (
      <span className="px-1.5 text-secondary">
        <span className="sr-only">{field.name}: </span>
        <DateLabel iso={value} format="short" emptyFallback={NONE} />
      </span>
    )
  }
  // The old refusal goes first, so picking the stored day again removes the message without
  // writing anything.
  function commit(picked: string | null) {
    setRefusal(null)
    const next = picked?.trim() || null
    // A picked day is compared with the stored day, but clearing is compared with the stored text.
    // With a stored text that gives no day, storedDay is null already. Comparing null with that
    // would end here, and the unreadable text could not be cleared.
    if (next === (next ? storedDay : value)) return
    const why = validateFieldValue(field, next)
    if (why === null) onChange(next)
    else setRefusal(why)
  }
  // The picker's onChange does nothing because the writes come through onCalendarDayChange.
  // Passing commit to both could write one pick twice.
  return (
    <WithRefusal refusal={refusal}>
      <DatePicker
        anchored
        quickOptions
        startsOpen={openPicker}
        value={value}
        onChange={() => {}}
        onCalendarDayChange={commit}
        label={field.name}
        placeholder={NONE}
        clearLabel={`Clear ${field.name}`}
        triggerTestId={`date-picker-trigger-${field.id}`}
        triggerClassName="min-h-7 w-full min-w-0 truncate rounded-control px-1.5 text-left -outline-offset-2 hover:bg-hover any-pointer-coarse:min-h-11"
      />
      {value && !storedDay && <CellError message={UNREADABLE.error} />}
    </WithRefusal>
  )
}

export function DropdownCell({ field, value: raw, onChange, disabled = false, openPicker = false }: PickerCellProps) {
  const selectRef = useRef<HTMLSelectElement>(null)
  // The field's id serves both as the sign to open and as the detail for the log, and null means
  // that the picker stays shut. It goes through a ref so that the effect doesn't depend on the
  // props: a later change of openPicker or disabled must not take the focus.
  const opensAtOnce = useLatest(openPicker && !disabled ? field.id : null)
  useEffect(() => {
    const fieldId = opensAtOnce.current
    const select = selectRef.current
    // There is no select when the cell shows an error instead.
    if (fieldId === null || !select) return
    select.focus()
    try {
      // Some browsers have no showPicker, and others throw when the page had no recent user
      // gesture. The select has the focus by then, so the keyboard can still open it.
      select.showPicker?.()
    } catch (error) {
      log.warn('field_cell.dropdown_show_picker_refused', { fieldId, error: String(error) })
    }
  }, [opensAtOnce])

  // The error may return only below the hooks, as React needs the same hooks in the same order on
  // every render.
  const { value, error } = readStringValue(field, raw)
  if (error) return <CellError message={error} />

  const options = readFieldOptions(field)
  const chosen = options.find((option) => option.value === value)
  const ink = optionInk(chosen?.color)
  function choose(picked: string) {
    // The "—" entry has an empty value, which is stored as null.
    const next = picked || null
    if (next === value) return
    const refusal = validateFieldValue(field, next)
    // A refused pick is logged and not written, and the select goes on getting the stored value.
    if (refusal === null) onChange(next)
    else log.warn('field_cell.dropdown_drift_drop', { fieldId: field.id, attempted: next, error: refusal })
  }
  // The option's colour is used for the text, and at 12.5% for the background. Without a usable
  // colour no style is set, and the classes decide.
  return (
    <FoundationSelect
      ref={selectRef}
      aria-label={field.name}
      value={value ?? ''}
      disabled={disabled}
      onChange={({ target }) => choose(target.value)}
      style={ink ? { color: ink, backgroundColor: `color-mix(in srgb, ${ink} 12.5%, transparent)` } : undefined}
      field={{
        size: 'min-h-7 w-full min-w-0',
        padding: 'px-1.5',
        className: cx('truncate border-transparent! bg-transparent *:bg-elevated *:text-primary'),
      }}
    >
      <option value="">{NONE}</option>
      {/* Its option was deleted. Without an entry of its own, "—" would seem chosen, and couldn't be. */}
      {value && !chosen && <option value={value}>{value}</option>}
      {options.map((option) => (
        <option key={option.value} value={option.value}>
          {option.label}
        </option>
      ))}
    </FoundationSelect>
  )
}

/**
 * One shared set, so that the picker gets the same object on each render.
 */
const EMPTY_AGENT_SELECTION: ReadonlySet<string> = new Set()

/**
 * openPicker counts for the first render only, as it is just the initial state. An unreadable
 * value takes the place of a disabled cell, but an editable one shows the error beside its button,
 * so that a person can still be picked.
 */
export function PersonCell({ field, value: raw, onChange, disabled = false, openPicker = false }: PickerCellProps) {
  const roster = usePersonRoster()
  const triggerRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(openPicker && !disabled)
  const { value: id, error } = readPersonValue(field, raw)
  if (disabled && error) return <CellError message={error} />

  const member = roster.find((person) => person.id === id)
  // Somebody who isn't in the roster is named by the first eight characters of the id: one that
  // begins with 00000009- becomes "User 00000009". The stored id stays as it is.
  const name = id ? (member?.label ?? `User ${id.slice(0, 8)}`) : ''
  const tip = name || UNASSIGNED_LABEL
  const face = <XeluAssigneeCell assignees={id ? [{ name, imageUrl: member?.avatarUrl ?? null, userId: id }] : []} />
  if (disabled) {
    return (
      <span data-tip={tip} className="inline-flex items-center">
        <span className="sr-only">{field.name + (id ? `: ${name}` : ' (unassigned)')}</span>
        {face}
      </span>
    )
  }
  // Both the picker and a second click on the button close through here, so the focus returns to
  // the button either way. It must not scroll the table while doing so.
  function close() {
    setOpen(false)
    triggerRef.current?.focus({ preventScroll: true })
  }
  // Picking the chosen person again switches them off and arrives as null, which clears the field.
  // A pick that equals the stored id, or that the field's rules refuse, writes nothing.
  function pick(next: string | null) {
    if (next !== id && validateFieldValue(field, next) === null) onChange(next)
  }
  return (
    <span className="flex min-w-0 grow items-center gap-1">
      <button
        ref={triggerRef}
        type="button"
        aria-haspopup="listbox"
        aria-expanded={isOpen}
        aria-label={id ? `${field.name}: ${name}. Edit` : `Assign ${field.name}`}
        data-tip={tip}
        data-testid={`person-cell-trigger-${field.id}`}
        onClick={(event) => {
          // Keeps the click from the React handlers of the elements around the cell.
          event.stopPropagation()
          if (isOpen) close()
          else setOpen(true)
        }}
        className="inline-flex min-h-7 min-w-7 shrink-0 items-center rounded-control -outline-offset-2 any-pointer-coarse:min-h-11"
      >
        {face}
      </button>
      {error && <CellError message={error} />}
      <PersonPicker
        anchorRef={triggerRef}
        open={isOpen}
        onClose={close}
        users={roster}
        agents={[]}
        selectedUserIds={new Set(id ? [id] : [])}
        selectedAgentIds={EMPTY_AGENT_SELECTION}
        onToggleUser={(picked, isOn) => pick(isOn ? picked : null)}
        closeOnPick
        ariaLabel={`Pick ${field.name}`}
        testIdPrefix={`person-cell-${field.id}`}
      />
    </span>
  )
}
