/*
 * Adds a milestone to a list through a small form in a card, which opens at the icon button.
 * Submitting creates a task with a due day and no start day, and then either reports it to `added`
 * and clears the name, or shows why it failed. The form stays editable during the save, so the
 * code after the `await` compares the name that was sent with the one now in the field.
 */
import { type FormEvent, useState } from 'react'
import type { TaskList } from '../../../../../bridge/tasks/task'
import { TASK_TITLE_MAX } from '../../../../../bridge/tasks/task-change'
import { Button } from '../../../../shared/controls/button'
import { IconButton } from '../../../../shared/controls/icon-button'
import { cx } from '../../../../shared/cx'
import { FIELD_CLASS } from '../../../../shared/fields/field-class'
import { beginUndoableChange } from '../../../../shared/undo-offers'
import { useLatest } from '../../../../shared/use-latest'
import { TaskIcon } from '../../../common/task-icon'
import { useSayIfGone } from '../../../common/use-say-if-gone'
import type { TaskAdding } from '../../../data/use-task-work'
import { loggedByName, saveFailure } from '../../../edits/save-failure'
import { focusOnMount } from '../../../pickers/focus-on-mount'
import { PickerCard } from '../../../pickers/picker-card'
import { MILESTONE_COPY } from '../timeline-copy'

type MilestoneAddProps = {
  readonly list: TaskList
  readonly today: string
  /** Why nothing can be added. */
  readonly offReason: string | null
  readonly added: TaskAdding
}

/** The name and the day outlive a closing of the card. */
export function TimelineMilestoneAdd({ list, today, offReason, added }: MilestoneAddProps) {
  // Also tells whether the card is open: null means closed.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const [title, setTitle] = useState('')
  // `today` is just the first value. A later change of the prop doesn't alter the day, and neither
  // does a successful save.
  const [day, setDay] = useState(today)
  const [saving, setSaving] = useState(false)
  const [message, setMessage] = useState<string | null>(null)
  // `submit` keeps the `title` of the render in which it was called. This gives the current one
  // after the wait.
  const latestTitle = useLatest(title)
  const sayIfGone = useSayIfGone(anchor !== null)
  // A name of spaces alone doesn't count, and a cleared date field gives an empty string.
  const isComplete = title.trim() !== '' && day !== ''

  // The message goes into the card and also to `sayIfGone`, which is told whether the card is
  // open, as an alert inside a closed card would not be seen.
  function fail(reason: string) {
    setMessage(reason)
    sayIfGone(reason, title.trim())
  }

  async function submit(event: FormEvent) {
    event.preventDefault()
    // Pressing Enter in a field can submit too, so the state of the button isn't enough to prevent
    // a second save.
    if (!isComplete || saving) return
    beginUndoableChange()
    setSaving(true)
    setMessage(null)
    const milestone = { listId: list.id, title: title.trim(), dueDay: day, isMilestone: true } as const
    // A rejected call is turned into an answer as well, so that one branch handles both kinds of
    // failure and `saving` is reset at the end.
    const answer = await vemra.tasks.create(milestone).catch(loggedByName('tasks.milestone_add_failed'))
    if (answer.status === 'ok') {
      added.onAdded(answer.task, list.name)
      // If "Beta" was sent and the field now says "Launch", the card stays open and "Launch" is
      // kept. If it still says "Beta", the card closes and the field is emptied.
      if (latestTitle.current === title) setAnchor(null)
      setTitle((now) => (now === title ? '' : now))
    } else {
      // This `message` hides the state of the same name within the block.
      const { message, canRetry } = saveFailure(answer, true)
      fail(answer.status === 'not-available' ? MILESTONE_COPY.notAvailable : message)
      // Runs after the message is set, and only for failures that can be retried. The name stays
      // in the field for another attempt.
      if (canRetry) added.onUnconfirmed()
    }
    setSaving(false)
  }

  return (
    <>
      <IconButton
        label={MILESTONE_COPY.addTo(list.name)}
        size="icon-small"
        aria-haspopup="dialog"
        aria-expanded={anchor !== null}
        disabledReason={offReason}
        onClick={({ currentTarget }) => setAnchor(anchor ? null : currentTarget)}
      >
        <span className="size-2.5 rotate-45 rounded-xs border-[1.5px] border-current" />
      </IconButton>
      {anchor && (
        <PickerCard anchor={anchor} label={MILESTONE_COPY.card} keepOpen={title !== ''} onClose={() => setAnchor(null)}>
          <form onSubmit={submit} className="flex flex-col gap-2 p-3">
            <h3 className="flex items-center gap-2 type-strong">
              <TaskIcon name="flag" />
              {MILESTONE_COPY.card}
            </h3>
            <input
              ref={focusOnMount}
              aria-label={MILESTONE_COPY.name}
              placeholder={MILESTONE_COPY.name}
              maxLength={TASK_TITLE_MAX}
              value={title}
              onChange={({ target }) => setTitle(target.value)}
              className={cx(FIELD_CLASS, 'h-8')}
            />
            <input
              type="date"
              required
              max="9999-12-31"
              aria-label={MILESTONE_COPY.day}
              value={day}
              onChange={({ target }) => setDay(target.value)}
              className={cx(FIELD_CLASS, 'h-8')}
            />
            {message && (
              <p role="alert" className="text-destructive type-caption">
                {message}
              </p>
            )}
            <Button type="submit" size="bar" busy={saving} disabled={!isComplete}>
              {saving ? MILESTONE_COPY.saving : MILESTONE_COPY.save}
            </Button>
          </form>
        </PickerCard>
      )}
    </>
  )
}
