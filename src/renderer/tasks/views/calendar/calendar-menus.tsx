/*
 * Two pop-up cards of the calendar: one lists the tasks that have no date, the other asks which
 * list a new task goes into. Both turn their data into picker options keyed by id, so the picker
 * hands that id back on a choice. The first holds its own open state and puts its button on
 * screen. The second has no state, so whoever renders it decides when it appears and must take it
 * away again.
 */
import { useState } from 'react'
import type { TaskList } from '../../../../bridge/tasks/task'
import type { CalendarViewData } from '../../../../bridge/tasks/task-view'
import { cx } from '../../../shared/cx'
import { TaskIcon } from '../../common/task-icon'
import { type Anchored, PickerCard, PickerNote } from '../../pickers/picker-card'
import { CutText, PickerList } from '../../pickers/picker-list'
import { ToneDot } from '../../pickers/value-marks'
import { NoDateButton, noDateShowingFirst } from '../day-controls'
import { CALENDAR_COPY } from './calendar-copy'

type NoDateProps = {
  readonly unscheduled: CalendarViewData['unscheduled']
  readonly onOpenTask: (taskId: string) => void
}

/**
 * The button counts `total`, while the card can list no more than the `tasks` it was given. With
 * 50 tasks and a total of 120, the note under the list reads "Showing the first 50 of 120."
 */
export function CalendarNoDate({ unscheduled: { total, tasks }, onOpenTask }: NoDateProps) {
  // One value holds both facts: null means closed, and an element means open and is what the card
  // is placed against. A second click on the button therefore sets it back to null.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const options = tasks.map(({ id, title, status }) => ({
    key: id,
    text: title,
    content: (
      <>
        <ToneDot tone={status.tone} />
        <CutText className={cx(status.closed && 'line-through')}>{title}</CutText>
      </>
    ),
  }))
  // The card goes away in the same update that opens the task, so it doesn't stay up beside what
  // was opened.
  function pick(taskId: string) {
    setAnchor(null)
    onOpenTask(taskId)
  }
  return (
    <>
      <NoDateButton
        count={total}
        open={anchor !== null}
        aria-haspopup="dialog"
        data-tip={CALENDAR_COPY.noDateTitle}
        onClick={({ currentTarget }) => setAnchor(anchor ? null : currentTarget)}
      />
      {anchor && (
        <PickerCard anchor={anchor} label={CALENDAR_COPY.noDate} width="w-80" tall onClose={() => setAnchor(null)}>
          <h2 className="px-3.5 pt-2.5 text-muted type-label">{CALENDAR_COPY.noDate}</h2>
          {tasks.length === 0 ? (
            <PickerNote>{CALENDAR_COPY.noDateEmpty}</PickerNote>
          ) : (
            <>
              <PickerList label={CALENDAR_COPY.noDateTitle} groups={[{ label: null, options }]} onPick={pick} />
              {total > tasks.length && <PickerNote>{noDateShowingFirst(tasks.length, total)}</PickerNote>}
            </>
          )}
        </PickerCard>
      )}
    </>
  )
}

type ListMenuProps = Anchored & { readonly lists: readonly TaskList[]; readonly onPick: (listId: string) => void }

/**
 * A choice goes straight to `onPick` without a call to `onClose`, so the caller has to close the
 * menu in its own handler. The folder's name stands beside each list because two lists may share a
 * name.
 */
export function CalendarListMenu({ anchor, lists, onPick, onClose }: ListMenuProps) {
  const options = lists.map(({ id, name, folderName }) => ({
    key: id,
    text: name,
    content: (
      <>
        <TaskIcon name="listDots" />
        <CutText>{name}</CutText>
        <CutText className="ml-auto text-muted type-caption">{folderName}</CutText>
      </>
    ),
  }))
  return (
    <PickerCard anchor={anchor} label={CALENDAR_COPY.chooseList} onClose={onClose}>
      <PickerList label={CALENDAR_COPY.chooseList} groups={[{ label: null, options }]} onPick={onPick} />
    </PickerCard>
  )
}
