/*
 * Lays tasks and their repeats out on the days of a week or month, and connects the grid to
 * dragging, adding and opening. Loaded data comes in through props and is filtered into chips day
 * by day, while a drop goes out through `moves` and a new task through `onAddTask`. Two pieces of
 * local state say what floats above the grid: the task whose quick card is open, and the day for
 * which a list is being chosen.
 */
import { useState } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import type { CalendarViewData, TaskOccurrence } from '../../../../bridge/tasks/task-view'
import { SegmentedRadio } from '../../../shared/controls/segmented-radio'
import { monthTitle } from '../../../shared/tasks/days'
import { findTask } from '../../common/find-task'
import { openOnWeb } from '../../common/task-web-links'
import type { TaskViewActions } from '../../data/use-view-actions'
import type { Adding } from '../../screen/task-overlays'
import { DaysBar } from '../day-controls'
import { InToolsRow } from '../in-tools-row'
import { cardAnchorOf } from '../quick-card/card-anchor'
import { FailureLine } from '../quick-card/failure-lines'
import { TaskQuickCard } from '../quick-card/task-quick-card'
import type { TaskMoves } from '../task-moves'
import { Chip, ChipCopy, type ChipLook, RepeatChip } from './calendar-chips'
import { CALENDAR_COPY, RANGE_OPTIONS, STEP_LABELS, weekTitle } from './calendar-copy'
import { type CalendarDays, everyDay } from './calendar-days'
import { CalendarDrag } from './calendar-drag'
import { CalendarGrid } from './calendar-grid'
import { CalendarListMenu, CalendarNoDate } from './calendar-menus'

type TaskCalendarViewProps = {
  readonly data: CalendarViewData
  readonly days: CalendarDays
  readonly moves: TaskMoves
  readonly actions: TaskViewActions
  readonly today: string
  readonly openTaskId: string | null
  readonly onOpenTask: (taskId: string) => void
  readonly onAddTask: (preset: Adding) => void
}

/** A place's tasks on the days that they are due, a week or a month at a time. */
export function TaskCalendarView(props: TaskCalendarViewProps) {
  const { data, days, moves, actions, today, openTaskId, onOpenTask, onAddTask } = props
  // The id is kept rather than the task, so the card is looked up in the current data on each
  // render and shows changes made meanwhile. The card stays up while an id is set, even when the
  // lookup finds nothing.
  const [cardId, setCardId] = useState<string | null>(null)
  // Holds the anchor and due day of an add that still lacks its list. Null means that no list menu
  // is open.
  const [choosing, setChoosing] = useState<Adding | null>(null)
  const cardTask = cardId === null ? null : findTask(data, cardId)
  // A click on the chip whose card is open closes it, and a click on another chip moves the card
  // there.
  const toggleCard = (taskId: string) => setCardId(cardId === taskId ? null : taskId)
  const look: ChipLook = { range: days.range, today: data.window.today, members: data.members }
  // A list without `canAdd` counts as open to new tasks. Only an explicit false rules it out.
  const openLists = data.lists.filter(({ canAdd }) => canAdd !== false)

  // With two or more open lists this asks first, and with one it passes that list's id straight
  // on. With none the grid gets null instead of this function, so the days offer no adding.
  function addOn(anchor: HTMLElement, dueDay: string) {
    // A second press on the same anchor closes the menu, while a press on another day moves it
    // there.
    if (openLists.length > 1) setChoosing(choosing?.anchor === anchor ? null : { anchor, dueDay })
    else onAddTask({ anchor, dueDay, listId: openLists[0]?.id })
  }

  // Tries three ways in turn: the quick card at the source task's chip, the panel if the task is
  // loaded but has no chip, and the web page if the task isn't in the data. The web link takes its
  // list from the repeat, because there is no task to read it from.
  function openRepeat({ sourceTaskId: taskId, listId }: TaskOccurrence) {
    // Looks for the chip of the source task and not of the repeat that was clicked, so the card
    // opens at the task's own due day.
    const chip = cardAnchorOf(taskId)
    chip?.scrollIntoView?.({ block: 'nearest' }) // Unit tests run without layout.
    if (chip) toggleCard(taskId)
    // An undated task has no chip for its card to stand at.
    else if (findTask(data, taskId)) onOpenTask(taskId)
    else void openOnWeb({ kind: 'task', spaceId: data.scope.spaceId, listId, taskId }, actions.say)
  }

  // Tasks come before repeats within a day. Both kinds share one array, so the "repeat " prefix
  // keeps a repeat's key from clashing with a task's id.
  const chipsOf = (day: string) => [
    ...dueOn(day, data.tasks).map((task) => (
      <Chip key={task.id} task={task} look={look} onClick={() => toggleCard(task.id)} />
    )),
    ...dueOn(day, data.occurrences).map((repeat) => (
      <RepeatChip
        key={`repeat ${repeat.id}`}
        occurrence={repeat}
        range={days.range}
        onClick={() => openRepeat(repeat)}
      />
    )),
  ]

  return (
    <>
      <DaysBar
        title={days.range === 'week' ? weekTitle(days.anchor) : monthTitle(days.anchor)}
        labels={STEP_LABELS[days.range]}
        onToday={days.goToday}
        onStep={days.step}
      >
        <SegmentedRadio
          label={CALENDAR_COPY.range}
          options={RANGE_OPTIONS}
          value={days.range}
          onChange={days.setRange}
        />
        <InToolsRow>
          <CalendarNoDate unscheduled={data.unscheduled} onOpenTask={onOpenTask} />
        </InToolsRow>
      </DaysBar>
      <CalendarMoveFailures tasks={data.tasks.filter(({ id }) => id !== openTaskId)} actions={actions} />
      <CalendarDrag
        tasks={data.tasks}
        days={everyDay(days.days)}
        onMove={(task, day) => moves.onDue(task.id, day)}
        renderCopy={(task) => <ChipCopy task={task} look={look} />}
      >
        <CalendarGrid days={days} today={look.today} onAdd={openLists.length > 0 ? addOn : null} chipsOf={chipsOf} />
      </CalendarDrag>
      {cardId !== null && (
        <TaskQuickCard
          task={cardTask}
          list={data.lists.find(({ id }) => id === cardTask?.listId) ?? null}
          people={data.members}
          onClose={() => setCardId(null)}
          {...{ today, actions, onOpenTask }}
        />
      )}
      {choosing && (
        <CalendarListMenu
          anchor={choosing.anchor}
          lists={openLists}
          onClose={() => setChoosing(null)}
          onPick={(listId) => {
            // `choosing` is still this render's value after the reset, so the next line can read
            // its anchor and due day.
            setChoosing(null)
            onAddTask({ ...choosing, listId })
          }}
        />
      )}
    </>
  )
}

/**
 * Days are compared as text, so both sides must be written alike, as in 2028-03-01. An item
 * without a due day matches no day and drops out.
 */
function dueOn<Item extends Pick<Task, 'dueDay'>>(day: string, items: readonly Item[]): Item[] {
  return items.filter(({ dueDay }) => dueDay === day)
}

/**
 * Shows failures that concern the due day and passes over those of other fields. The caller has
 * already taken out the task that is open in the panel.
 */
function CalendarMoveFailures({ tasks, actions }: { tasks: readonly Task[]; actions: TaskViewActions }) {
  // A task without a failure gives undefined and drops out. The test is against undefined and not
  // for a truthy value, so a draft that clears the date to null would still count.
  return tasks
    .filter(({ id }) => actions.failures.get(id)?.draft.dueDay !== undefined)
    .map(({ id, title }) => <FailureLine key={id} taskId={id} title={title} actions={actions} />)
}
