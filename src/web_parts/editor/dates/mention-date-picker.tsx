/*
 * Lets the writer join a day from the month grid with a time, and hands the result to the caller
 * as a date or a reminder. The picked day and time are state, and each render derives from them
 * the date, the reminder's moment and the reasons that block a button. The time field keeps its
 * own value, which `readTime` copies into that state. Nothing is written to the document here: the
 * three callbacks leave that to the caller.
 */
import { type KeyboardEvent, useId, useRef, useState } from 'react'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { FoundationTextInput } from '../../kit/controls/foundation-fields'
import { focusCurrentDay } from '../../kit/dates/month-grid'
import { Popover } from '../../kit/overlays/anchored-popover'
import type { ElementRef } from '../../kit/overlays/place-anchored-panel'
import { type Picked, pickedDate, pickedReminderAt, stillToCome, todayIn } from './chip-times'
import type { DateChoice, DatePickerOpening } from './date-picker-state'
import { MentionDatePickerCalendar } from './mention-date-picker-calendar'

const MENTION_DATE_PICKER_TEST_ID = 'mention-date-picker'
const MENTION_DATE_PICKER_COPY = {
  label: 'Pick a date',
  time: 'Time',
  timeIncomplete: 'Finish the time, or clear it.',
  reminderPassed: 'A reminder needs a time in the future.',
  remindMe: 'Remind me',
  addDate: 'Add date',
  save: 'Save',
}

type Props = Pick<DatePickerOpening, 'mode' | 'start'> & {
  readonly anchorRef: ElementRef
  readonly timeZone: string
  readonly onConfirm: (choice: DateChoice, picked: Picked) => void
  /** Escape. */
  readonly onCancel: () => void
  /** A press outside. */
  readonly onDismiss: () => void
}

/** A month, a time, and the buttons that make a date or a reminder of them. */
export function MentionDatePicker({ anchorRef, mode, start, timeZone, onConfirm, onCancel, onDismiss }: Props) {
  const copy = MENTION_DATE_PICKER_COPY
  // Stands still while the picker is open, and moves on only when a confirmed reminder turns out
  // to have passed.
  const [nowMs, setNowMs] = useState(Date.now)
  // `start` counts only at mounting. To begin from other values, the caller has to mount the
  // picker under a new key.
  const [picked, setPicked] = useState(start)
  const [isTimeIncomplete, setTimeIncomplete] = useState(false)
  const gridRef = useRef<HTMLDivElement>(null)
  const timeRef = useRef<HTMLInputElement>(null)
  const timeId = useId()
  const statusId = useId()

  const date = pickedDate(picked, timeZone)
  const remindAt = pickedReminderAt(picked, timeZone)
  const timeBlocked = isTimeIncomplete ? copy.timeIncomplete : undefined
  // An unfinished time is named first, since whether the reminder has passed can't be judged
  // before the time is whole.
  const reminderBlocked = timeBlocked ?? (stillToCome(remindAt, nowMs) ? undefined : copy.reminderPassed)
  const describedById = isTimeIncomplete ? statusId : undefined

  /** Gives whether the time is whole or empty. A partly typed one has no value and raises no change. */
  function readTime(): boolean {
    const field = timeRef.current
    if (!field) return false
    // If the time was 09:30 and its minutes are deleted, the field's value is empty, so the picked
    // time is emptied too. `badInput` then tells this apart from a field that was cleared on
    // purpose. Key-up and blur call this function as well, because no change event comes in that
    // case.
    if (field.value !== picked.time) setPicked({ ...picked, time: field.value })
    setTimeIncomplete(field.validity.badInput)
    return !field.validity.badInput
  }

  function confirmDate() {
    if (readTime() && date) onConfirm({ kind: 'date', value: date }, picked)
  }

  function confirmReminder() {
    if (!readTime() || !remindAt) return
    // The clock is read anew, as the picker may have been open for a while. Opened at 13:58 and
    // confirmed at 14:01, a reminder for 14:00 is refused, and the newer `nowMs` makes the button
    // show why.
    if (stillToCome(remindAt, Date.now())) onConfirm({ kind: 'reminder', at: remindAt }, picked)
    else setNowMs(Date.now())
  }

  // Serves both Enter in the time field and the primary button. In insert mode that adds a plain
  // date, and a reminder takes its own button.
  const confirm = mode === 'reminder' ? confirmReminder : confirmDate

  function confirmOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter') return
    event.preventDefault() // Or the editor, which has the focus by then, would get the key too.
    confirm()
  }

  return (
    <Popover
      open
      anchorRef={anchorRef}
      ariaLabel={copy.label}
      testId={MENTION_DATE_PICKER_TEST_ID}
      className="w-72 pointer-coarse:w-86"
      onReady={() => focusCurrentDay(gridRef.current)}
      onEscape={onCancel}
      onClose={onDismiss}
    >
      <MentionDatePickerCalendar
        gridRef={gridRef}
        pickedDay={picked.day}
        today={todayIn(nowMs, timeZone)}
        onPick={(day) => setPicked({ ...picked, day })}
      />
      <div className="mt-2 flex items-center justify-between border-border border-t ps-2 pt-2">
        <label htmlFor={timeId} className="text-secondary">
          {copy.time}
        </label>
        <div className="w-32">
          <FoundationTextInput
            ref={timeRef}
            id={timeId}
            type="time"
            name="mention-date-time"
            defaultValue={start.time}
            aria-invalid={isTimeIncomplete}
            aria-describedby={describedById}
            field={{ size: 'h-8 w-full', className: 'tabular-nums [&::-webkit-calendar-picker-indicator]:hidden' }}
            onChange={readTime}
            onKeyUp={readTime}
            onBlur={readTime}
            onKeyDown={confirmOnEnter}
          />
        </div>
      </div>
      <p id={statusId} role="status" className="px-2 pt-1 text-destructive type-caption empty:p-0">
        {timeBlocked}
      </p>
      <div className="mt-2 flex justify-end gap-2">
        {mode === 'insert' && (
          <FoundationButton disabledReason={reminderBlocked} describedById={describedById} onClick={confirmReminder}>
            {copy.remindMe}
          </FoundationButton>
        )}
        <FoundationButton
          tone="primary"
          disabled={!date}
          disabledReason={mode === 'reminder' ? reminderBlocked : timeBlocked}
          describedById={describedById}
          onClick={confirm}
        >
          {mode === 'insert' ? copy.addDate : copy.save}
        </FoundationButton>
      </div>
    </Popover>
  )
}
