/*
 * Renders the control that edits one filter condition's value, chosen by the type of the row's
 * field: a menu for options and date presets, an input for a day, text or number, and nothing for
 * presence and checkbox fields. The value comes in through `row` and each edit goes out through
 * `onValue`, so the parent holds the draft. Two things are kept here because the draft can't carry
 * them: option values that are no longer offered, and the raw text of a number. Both are taken
 * from the condition on mount only.
 */
import { type ComponentProps, useState } from 'react'
import type { TaskPerson } from '../../../bridge/tasks/task'
import {
  type FilterOption,
  type FilterUnit,
  TASK_DATE_PRESETS,
  TASK_FILTER_LIMITS,
  TASK_FILTER_NONE,
} from '../../../bridge/tasks/task-filter'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { PriorityMark } from '../../shared/tasks/priority-flag'
import { PickerNote } from '../pickers/picker-card'
import { AssigneeFace, ToneDot } from '../pickers/value-marks'
import { formatFilterNumber, parseFilterNumber } from './condition-rules'
import { FILTER_COPY, maxValuesLabel, TASK_DATE_PRESET_LABEL } from './filter-copy'
import { FilterMenuItem, FilterMenuList } from './filter-menu'
import type { FilterDraft, FilterRow } from './use-task-filters'

const NUMBER_EXAMPLES: Readonly<Record<FilterUnit, string>> = { plain: FILTER_COPY.value, hours: '2h', percent: '50%' }

type EditorProps = {
  readonly row: FilterRow
  readonly people: readonly TaskPerson[]
  readonly onValue: (value: FilterDraft['value']) => void
}

/** It takes the focus when it opens, and reports every change at once. */
export function TaskFilterValueEditor(props: EditorProps) {
  const { row, onValue } = props
  const { op, value } = row.condition
  // Shared by the day and the text input. A value of another kind, such as a number, a list or
  // null, shows as an empty field.
  const typed = {
    value: typeof value === 'string' ? value : '',
    onChange: ({ target }) => onValue(target.value),
  } satisfies ComponentProps<'input'>

  switch (row.field.type) {
    case 'enum':
      return <EnumValue {...props} />
    case 'date':
      // With `is` the value is the name of a preset; the other operators take a calendar day.
      // `max` keeps the year to four digits.
      if (op !== 'is') return <ValueInput {...typed} type="date" max="9999-12-31" aria-label={FILTER_COPY.day} />
      return (
        <FilterMenuList label={FILTER_COPY.values} autoFocusFirst>
          {TASK_DATE_PRESETS.map((preset) => (
            <FilterMenuItem
              key={preset}
              role="menuitemradio"
              checked={preset === value}
              onSelect={() => onValue(preset)}
            >
              {TASK_DATE_PRESET_LABEL[preset]}
            </FilterMenuItem>
          ))}
        </FilterMenuList>
      )
    case 'text':
      return (
        <ValueInput
          {...typed}
          maxLength={TASK_FILTER_LIMITS.text}
          placeholder={FILTER_COPY.value}
          aria-label={FILTER_COPY.text}
        />
      )
    case 'number':
      // The key remounts the field when the operator changes, so its text starts again from the
      // condition's value instead of keeping what was typed before.
      return <NumberValue key={op} {...props} />
    case 'presence':
    case 'checkbox':
      return null
  }
}

/**
 * Toggles values in the condition's list. A new pick goes to the end, and unpicking the last one
 * reports an empty list, not null.
 */
function EnumValue({ row: { condition, field }, people, onValue }: EditorProps) {
  // `typeof null` is 'object' too, so the inner `??` turns a null value into an empty list.
  const picked = typeof condition.value === 'object' ? (condition.value ?? []) : []
  const offered = field.options ?? []
  // A value that is no longer offered stays in the list while the editor is open, also once it is unpicked.
  const [gone] = useState(() => picked.filter((value) => !offered.some((option) => option.value === value)))
  const options: readonly FilterOption[] = [...offered, ...gone.map((value) => ({ value, label: value }))]
  const isPersonField = offered.some(({ value }) => value === TASK_FILTER_NONE)
  // At the limit only the unpicked items are disabled, so a value can still be taken out to make
  // room.
  const limitText = picked.length >= TASK_FILTER_LIMITS.values ? maxValuesLabel(TASK_FILTER_LIMITS.values) : null

  return (
    <>
      <FilterMenuList label={FILTER_COPY.values} autoFocusFirst>
        {options.map((option) => {
          const isPicked = picked.includes(option.value)
          return (
            <FilterMenuItem
              key={option.value}
              role="menuitemcheckbox"
              checked={isPicked}
              disabledReason={isPicked ? null : limitText}
              leading={<OptionFace option={option} people={isPersonField ? people : null} />}
              onSelect={() =>
                onValue(isPicked ? picked.filter((value) => value !== option.value) : [...picked, option.value])
              }
            >
              {option.label}
            </FilterMenuItem>
          )
        })}
      </FilterMenuList>
      {limitText && <PickerNote role="status">{limitText}</PickerNote>}
    </>
  )
}

/** `people` is null unless the field holds a person. */
function OptionFace({ option, people }: { option: FilterOption; people: readonly TaskPerson[] | null }) {
  // The first mark that applies wins: tone, then priority, then person. A priority of 'none' gets
  // an empty span, which holds the place of a mark.
  const { value, label, tone, priority } = option
  if (tone) return <ToneDot tone={tone} />
  if (priority) return priority === 'none' ? <span className="w-3.5 shrink-0" /> : <PriorityMark priority={priority} />
  if (!people) return null
  return <AssigneeFace person={value === TASK_FILTER_NONE ? null : { id: value, name: label }} people={people} />
}

function NumberValue({ row: { condition, field }, onValue }: EditorProps) {
  const { unit = 'plain' } = field
  const [text, setText] = useState(typeof condition.value === 'number' ? formatFilterNumber(condition.value, unit) : '')
  // Blank text is exempt, so a field that hasn't been filled in yet isn't marked as invalid.
  const isUnreadable = text.trim() !== '' && parseFilterNumber(text, unit) === null
  return (
    <ValueInput
      inputMode="decimal"
      aria-label={FILTER_COPY.number}
      placeholder={NUMBER_EXAMPLES[unit]}
      value={text}
      onChange={({ target }) => {
        setText(target.value)
        // Text that can't be read reports null, so the draft doesn't keep an earlier number while
        // the field shows something else.
        onValue(parseFilterNumber(target.value, unit))
      }}
      {...(isUnreadable && {
        'aria-invalid': true,
        'aria-description': FILTER_COPY.numberHint,
        'data-tip': FILTER_COPY.numberHint,
      })}
    />
  )
}

/**
 * The caller's props come after the defaults, so the day input can replace `type`. `className`
 * comes last and can't be replaced.
 */
function ValueInput(props: ComponentProps<'input'>) {
  return (
    <div className="p-2">
      {/* biome-ignore lint/a11y/noAutofocus: the person has just opened it. */}
      <input type="text" autoFocus autoComplete="off" {...props} className={cx(FIELD_CLASS, 'min-h-8 w-full')} />
    </div>
  )
}
