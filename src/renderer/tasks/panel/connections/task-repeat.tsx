/*
 * Shows how a task repeats as a button in the task's panel, and lets the rule be changed or
 * stopped in a picker. The picker keeps its own copy of the values until it is submitted, then
 * hands a whole rule, or null for no repeat, to the section's save. The section sends it and shows
 * the rule from the answer. If the answer leaves open whether the write went through, the task is
 * read again and the stored rule decides what is shown and said.
 */
import { type FormEvent, useState } from 'react'
import { clamp } from '../../../../bridge/clamp'
import { ruleText, unitOf, WEEKDAY_NAMES } from '../../../../bridge/tasks/rule-text'
import { REPEAT_FREQS, type RepeatRule, type TaskDetail } from '../../../../bridge/tasks/task-detail'
import { Button } from '../../../shared/controls/button'
import { FIELD_CLASS } from '../../../shared/fields/field-class'
import { beginUndoableChange } from '../../../shared/undo-offers'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { TaskIcon } from '../../common/task-icon'
import { useRequestInTurn } from '../../common/use-in-turn'
import { useSayIfGone } from '../../common/use-say-if-gone'
import { logged, mayBeDone } from '../../edits/save-failure'
import { type Anchored, PickerCard } from '../../pickers/picker-card'
import { useOpenMenu } from '../../pickers/use-open-menu'
import { ValueButton, viewOnlyUnless } from '../panel-parts'
import { PanelSection, RadioPills, StatusLine } from '../section-parts'
import { SHARE_COPY, shareNotDone } from './connections-copy'

const REPEAT_INTERVAL_MAX = 99
const LAST_MONTHDAY = 31

const REPEAT_COPY = {
  heading: 'Repeat',
  button: 'Set repeat',
  none: 'Doesn’t repeat',
  unknown: 'Vemra didn’t say whether this task repeats. Saving replaces any rule it has.',
  every: 'Every',
  on: 'On',
  dayOfMonth: 'On day',
  stop: 'Stop repeating',
  save: 'Save',
  saved: 'Repeat saved.',
  stopped: 'This task no longer repeats.',
}
const FREQ_LABELS = { daily: 'Daily', weekly: 'Weekly', monthly: 'Monthly' }

type TaskRepeatProps = {
  readonly taskId: string
  readonly canEdit: boolean
  readonly today: string
  /**
   * Undefined means that nobody has said whether the task repeats, null that it doesn't. The two
   * get different words on the button.
   */
  readonly current: TaskDetail['recurrence']
}

export function TaskRepeat({ taskId, canEdit, today, current }: TaskRepeatProps) {
  /** Once a save has worked, its rule replaces `current`. */
  const [saved, setSaved] = useState<TaskDetail['recurrence']>()
  const [outcome, setOutcome] = useState<{ readonly text: string; readonly isError?: boolean } | null>(null)
  const { card, close, triggerProps } = useOpenMenu<'repeat'>()
  const inTurn = useRequestInTurn()
  const sayIfGone = useSayIfGone()
  const shown = saved === undefined ? current : saved

  // Closes the picker before the request is sent, so success and failure are both told by the
  // status line of the section. Null asks for the repeat to be stopped.
  async function save(wanted: RepeatRule | null) {
    close()
    beginUndoableChange()
    // The catch turns a rejected request into an answer with a status other than ok, so the branch
    // below handles it together with a refusal.
    const answer = await inTurn((workspaceId) => vemra.tasks.setRepeat(taskId, wanted, workspaceId)).catch(
      logged('tasks.repeat_not_saved'),
    )
    if (answer.status !== 'ok') {
      const text = shareNotDone(answer)
      setOutcome({ text, isError: true })
      // The error text is already set at this point. It stands while the stored rule is being
      // read, and stays if that read tells nothing.
      return mayBeDone(answer) ? showStored(wanted) : sayIfGone(text)
    }
    const { rule } = answer
    // A null rule is stored as null and not as undefined, so the button says that the task doesn't
    // repeat. The answer carries no summary, so it is worded here from the rule.
    setSaved(rule && { rule, summary: ruleText(rule) })
    setOutcome({ text: rule ? REPEAT_COPY.saved : REPEAT_COPY.stopped })
  }

  /** After a save without an answer. */
  async function showStored(wanted: RepeatRule | null) {
    const answer = await vemra.tasks.detail(taskId).catch(logged('tasks.repeat_unread'))
    // Undefined covers both a read that failed and a detail that doesn't tell the recurrence.
    // Neither shows what became of the save, so the display is left as it was.
    const stored = answer.status === 'ok' ? answer.detail.recurrence : undefined
    if (stored === undefined) return sayIfGone(NOT_KNOWN)
    // What is stored is shown even if it isn't what was wanted, since it is newer than current.
    setSaved(stored)
    // Rules are compared by their wording, so two that read the same count as equal. A wanted stop
    // has worked only if null is stored. A recurrence that comes without a rule can't be matched
    // and counts as not saved.
    const isSaved = wanted ? stored?.rule && ruleText(stored.rule) === ruleText(wanted) : stored === null
    if (isSaved) return setOutcome({ text: wanted ? REPEAT_COPY.saved : REPEAT_COPY.stopped })
    setOutcome({ text: SHARE_COPY.notSaved, isError: true })
    sayIfGone(SHARE_COPY.notSaved)
  }

  return (
    <PanelSection id={`repeat-${taskId}`} icon="repeat" heading={REPEAT_COPY.heading}>
      <ValueButton disabledReason={viewOnlyUnless(canEdit)} {...triggerProps('repeat')} className="justify-self-start">
        <TaskIcon name="undo" className="size-3.5 -scale-x-100 text-muted" />
        {shown?.summary ?? <span className="text-muted">{shown === null ? REPEAT_COPY.none : REPEAT_COPY.button}</span>}
      </ValueButton>
      {outcome && <StatusLine isError={outcome.isError}>{outcome.text}</StatusLine>}
      {card && (
        <RepeatPicker {...card} start={shown?.rule ?? null} known={shown !== undefined} today={today} onSave={save} />
      )}
    </PanelSection>
  )
}

type RepeatPickerProps = Anchored & {
  readonly start: RepeatRule | null
  /**
   * The start rule is null for a task without a repeat as well as for one whose repeat isn't
   * known. This tells the two apart, and the note about replacing a rule appears only for the
   * second.
   */
  readonly known: boolean
  readonly today: string
  /** Null stops the repeat. */
  readonly onSave: (rule: RepeatRule | null) => void
}

/**
 * Mounted only while the card is open, so each opening begins with the rule shown at that time.
 * The props seed the state once: a rule that changes meanwhile doesn't overwrite what has been
 * chosen here.
 */
function RepeatPicker({ start, known, today, onSave, ...card }: RepeatPickerProps) {
  // Has no setter on purpose: submit needs the rule as it was at the opening to tell whether
  // anything was changed in the picker.
  const [opened] = useState(start)
  const [freq, setFreq] = useState(start?.freq ?? 'weekly')
  const [typedInterval, setTypedInterval] = useState(String(start?.interval ?? 1))
  // A date without a time is parsed as midnight UTC, so it has to be read with the UTC getters.
  // The local ones would give the day before anywhere west of UTC. For 2026-03-07 this gives 6, a
  // Saturday, and the line below gives 7.
  const [weekday, setWeekday] = useState(start?.weekday ?? new Date(today).getUTCDay())
  // An empty string stands for an emptied field. The change handler limits the number to 0 to 31
  // and turns 0 into that empty string, so a new number can be typed from scratch. Leaving the
  // field empty puts 1 in it.
  const [monthday, setMonthday] = useState<number | ''>(start?.monthday ?? new Date(today).getUTCDate())
  const interval = Number(typedInterval)
  // The interval is kept as typed, so the field may hold something unusable for a while. An empty
  // field becomes 0 and fails the lower bound, 1.5 is no integer, and 100 is above the maximum of
  // 99.
  const isValid = Number.isInteger(interval) && interval >= 1 && interval <= REPEAT_INTERVAL_MAX

  function submit(event: FormEvent) {
    event.preventDefault()
    if (!isValid) return
    // Only the day that belongs to the chosen frequency goes in, since spreading false adds
    // nothing. A weekday picked before switching to monthly is therefore not sent. If the result
    // reads like the rule at the opening, the picker closes without a request.
    const rule = {
      freq,
      interval,
      ...(freq === 'weekly' && { weekday }),
      ...(freq === 'monthly' && { monthday: monthday || 1 }), // Enter saves without leaving the field.
    }
    // A colleague may have changed the rule since the picker was opened.
    if (opened && ruleText(rule) === ruleText(opened)) card.onClose()
    else onSave(rule)
  }

  const row = 'flex items-center gap-2 text-secondary'
  const numberField = `${FIELD_CLASS} min-h-8 w-20 tabular-nums`
  // While the interval isn't valid, its unit is worded as for 2. The stop button passes null
  // straight to onSave, whatever the fields hold.
  return (
    <PickerCard {...card} label={REPEAT_COPY.heading} width="w-72" keepOpen>
      <form onSubmit={submit} className="grid gap-3 p-3">
        {!known && <p className="text-muted type-caption">{REPEAT_COPY.unknown}</p>}
        <RadioPills
          label={REPEAT_COPY.heading}
          values={REPEAT_FREQS}
          labels={FREQ_LABELS}
          chosen={freq}
          onChoose={setFreq}
        />
        <label className={row}>
          <span className="w-14">{REPEAT_COPY.every}</span>
          <input
            type="number"
            min={1}
            max={REPEAT_INTERVAL_MAX}
            // With the focus, each wheel event would step it.
            onWheel={({ currentTarget }) => currentTarget.blur()}
            aria-invalid={!isValid}
            value={typedInterval}
            onChange={({ target }) => setTypedInterval(target.value)}
            className={numberField}
          />
          {unitOf(freq, isValid ? interval : 2)}
        </label>
        {freq === 'weekly' && (
          <label className={row}>
            <span className="w-14">{REPEAT_COPY.on}</span>
            <select
              value={weekday}
              onChange={({ target }) => setWeekday(Number(target.value))}
              className={`${FIELD_CLASS} min-h-8 grow`}
            >
              {WEEKDAY_NAMES.map((name, index) => (
                <option key={name} value={index}>
                  {name}
                </option>
              ))}
            </select>
          </label>
        )}
        {freq === 'monthly' && (
          <label className={row}>
            <span className="w-14">{REPEAT_COPY.dayOfMonth}</span>
            <input
              type="number"
              min={1}
              max={LAST_MONTHDAY}
              onWheel={({ currentTarget }) => currentTarget.blur()}
              value={monthday}
              onChange={({ target }) => setMonthday(clamp(Number(target.value), 0, LAST_MONTHDAY) || '')}
              onBlur={() => setMonthday(monthday || 1)}
              className={numberField}
            />
          </label>
        )}
        <div className="flex justify-end gap-2">
          <Button variant="quiet" size="bar" onClick={() => onSave(null)}>
            {REPEAT_COPY.stop}
          </Button>
          <Button type="submit" size="bar" disabled={!isValid}>
            {REPEAT_COPY.save}
          </Button>
        </div>
      </form>
    </PickerCard>
  )
}
