/*
 * A form that makes a task from a typed name, with chips whose menus set the list, status, person,
 * due day and priority. What was picked lives in `choices`, while the list and status in effect
 * are worked out on each render from those choices and the lists that were read. `submit` checks
 * the name and calls `add`, which finds the list once more, sends the task and tells the caller. A
 * failure leaves the typed name in the field; an added task clears it and closes the panel.
 */
import { type ComponentProps, type FormEvent, useLayoutEffect, useRef, useState } from 'react'
import type { Task, TaskPerson, TaskPriority } from '../../../bridge/tasks/task'
import { type AddableList, type NewTask, TASK_TITLE_MAX } from '../../../bridge/tasks/task-change'
import { Button } from '../../shared/controls/button'
import { FilterChip } from '../../shared/controls/chips'
import { FormError } from '../../shared/fields/form-error'
import { shortDay } from '../../shared/tasks/days'
import { PRIORITY_LABELS } from '../../shared/tasks/priority-labels'
import { beginUndoableChange } from '../../shared/undo-offers'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { dueChipLabel, fieldLabel, listPath } from '../common/task-labels'
import { TASKS_COPY } from '../common/tasks-copy'
import { useSayIfGone } from '../common/use-say-if-gone'
import { logged, saveFailure } from '../edits/save-failure'
import { type Anchored, PickerCard } from '../pickers/picker-card'
import { CutText } from '../pickers/picker-list'
import { useOpenMenu } from '../pickers/use-open-menu'
import { tidyTitle } from '../values/task-text'
import { useHold } from '../views/use-hold'
import { type PlacedList, readLists, readPeople, useAddTaskRead, useRecentLists } from './add-task-choices'
import { type AddTaskMenuName, AddTaskMenus } from './add-task-menus'

type AddTaskPanelProps = Anchored & {
  readonly userId: string
  /** Where the new task starts. */
  readonly place: { readonly listId: string | null; readonly statusKey: string | null }
  /** The lists of the place shown. They are offered first. */
  readonly scopeListIds: readonly string[]
  readonly today: string
  readonly assignee: TaskPerson | null
  /**
   * Both days are taken over when the panel opens, and again when its anchor or its place's list
   * changes. A new day alone isn't picked up.
   */
  readonly startDay?: string | null
  readonly dueDay?: string | null
  /**
   * `listName` has the folder in it when the list has one, as `nameWithFolder` makes it.
   */
  readonly onAdded: (task: Task, listName: string) => void
  /** The add may or may not have happened. */
  readonly onUnconfirmed: () => void
  /** The panel holds a typed name, which a press on its own button must not throw away. */
  readonly onHold?: (isHeld: boolean) => void
}

/**
 * What was picked, which may differ from what is in effect: `listId` can be null and `statusKey`
 * can belong to another list. `chosenList` and `newTask` settle that when the values are used.
 */
type Choices = AddTaskPanelProps['place'] & {
  readonly person: TaskPerson | null
  readonly startDay: string | null
  readonly dueDay: string | null
  readonly priority: TaskPriority
}

/** Makes a task from a name and a list. The rest is optional. */
export function AddTaskPanel(props: AddTaskPanelProps) {
  const { anchor, userId, place, scopeListIds, today, assignee, startDay = null, dueDay = null, onClose } = props
  const [name, setName] = useState('')
  const [choices, setChoices] = useState<Choices>({ ...place, person: assignee, startDay, dueDay, priority: 'none' })
  // The button and list that `choices` was last set up for, so that a render can tell when the
  // panel has moved.
  const [openedBy, setOpenedBy] = useState({ anchor, listId: place.listId })
  // State is set during the render on purpose: React renders again at once, before the children
  // get the old list. The new anchor and list must be stored here, or the condition would stay
  // true and the rendering would never settle.
  if (openedBy.anchor !== anchor || openedBy.listId !== place.listId) {
    // Another button was pressed, or another list in its menu: that list and its days count, and the typed name stays.
    setOpenedBy({ anchor, listId: place.listId })
    // The person and the priority picked so far stay too, as neither is in `place`.
    setChoices((now) => ({ ...now, ...place, startDay, dueDay }))
  }
  const [problem, setProblem] = useState<string | null>(null)
  const [saving, setSaving] = useState(false)
  const menu = useOpenMenu<AddTaskMenuName>()
  // A name of nothing but spaces doesn't hold the panel.
  useHold(name.trim() !== '', props.onHold)
  const sayIfGone = useSayIfGone()
  const nameRef = useRef<HTMLInputElement>(null)
  // Runs before the browser paints, so that typing can start at once, and without scrolling the
  // page to the field.
  useLayoutEffect(() => nameRef.current?.focus({ preventScroll: true }), [])

  const recent = useRecentLists(userId)
  const lists = useAddTaskRead('lists', () => readLists(scopeListIds))
  const placed = lists.read.status === 'ready' ? lists.read.data : []
  // Used by the render and by `add`, which may have lists that the render hasn't seen yet. It
  // passes the status of the place and not the picked one, so picking another status doesn't move
  // the task to another list.
  const listAmong = (offered: readonly PlacedList[]) =>
    chosenList(offered, choices.listId, place.statusKey, scopeListIds, recent.ids)
  const list = listAmong(placed)
  // The people depend on the list, so its id is the key of this read. It is null while there is no
  // list.
  const people = useAddTaskRead(list?.id ?? null, () => readPeople(list?.id ?? ''))
  // A status key of another list isn't found here, and the chip then shows the first status of
  // this list. That is for display only: `newTask` sends no status in that case.
  const status = list?.statuses.find(({ key }) => key === choices.statusKey) ?? list?.statuses[0]

  /** Null when it was added, else the message. */
  async function add(title: string): Promise<string | null> {
    // A quick typist gets here before the lists do.
    const offered = lists.read.status === 'ready' ? lists.read : await readLists(scopeListIds).catch(() => null)
    // Covers a read that threw, which is null by now, as well as one that answered without lists.
    if (offered?.status !== 'ready') return TASKS_COPY.listsFailed
    // Worked out from the lists at hand, since `list` belongs to the render in which Enter was
    // pressed and can still be null.
    const target = listAmong(offered.data)
    if (!target) return TASKS_COPY.pickListFirst

    beginUndoableChange()
    // A call that throws becomes an answer with a status through `logged`, so the code below
    // handles one shape.
    const answer = await vemra.tasks.create(newTask(title, target, choices)).catch(logged('tasks.add_failed'))
    if (answer.status === 'ok') {
      // Only a list that took the task is remembered, so a refused add doesn't change what is
      // offered first.
      recent.remember(target.id)
      props.onAdded(answer.task, nameWithFolder(offered.data, target))
      return null
    }
    const failure = saveFailure(answer, true)
    // The caller hears of a failure only when `saveFailure` marks it as one that can be retried.
    // The message is shown either way.
    if (failure.canRetry) props.onUnconfirmed()
    return failure.message
  }

  async function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and load a page.
    event.preventDefault()
    // Enter in the name field gets here even while a save is under way, and a second run would
    // make the task twice.
    if (saving) return
    const title = tidyTitle(name)
    // Also takes away the message of the last try.
    setProblem(title === '' ? TASKS_COPY.nameFirst : null)
    if (title === '') return nameRef.current?.focus()
    setSaving(true)
    const message = await add(title)
    setSaving(false)
    if (message === null) {
      setName('') // The panel may have moved to another button meanwhile, and stays open there.
      return onClose()
    }
    // The name is still in the field, so the same task can be sent again without typing it.
    setProblem(message)
    sayIfGone(message, title)
  }

  // Lays one chip's pick over the other choices. The message goes as well, because it may have
  // asked for the very thing that was just picked.
  function choose(chosen: Partial<Choices>) {
    setChoices({ ...choices, ...chosen })
    setProblem(null)
  }

  // `placed` is empty while the lists load and after a failed read too, so only a finished read
  // may say that there are none.
  const noLists = lists.read.status === 'ready' && placed.length === 0
  // With a single path the folder would tell the lists apart from nothing, so the chip then shows
  // the bare name.
  const hasFolders = new Set(placed.map(({ path }) => path)).size > 1
  const listText =
    (list && (hasFolders ? nameWithFolder(placed, list) : list.name)) ??
    (lists.read.status === 'loading' ? TASKS_COPY.loadingLists : TASKS_COPY.chooseList)
  // Statuses and people belong to a list, so those two chips stay disabled with this reason until
  // there is one.
  const needsList = list ? null : TASKS_COPY.pickListFirst
  const personName = choices.person?.name ?? TASKS_COPY.unassigned
  // A day that isn't set stays null and is filtered out of the chip's text, so the dash appears
  // only between two days.
  const [start, due] = [choices.startDay && shortDay(choices.startDay), choices.dueDay && shortDay(choices.dueDay)]

  return (
    // A stray click must not throw a typed name away.
    <PickerCard anchor={anchor} onClose={onClose} label={TASKS_COPY.addTaskPanel} width="w-140" keepOpen={name !== ''}>
      <form onSubmit={submit}>
        <div className="grid grid-cols-1 gap-3 p-4">
          <input
            ref={nameRef}
            dir="auto"
            aria-label={TASKS_COPY.taskName}
            placeholder={TASKS_COPY.taskName}
            maxLength={TASK_TITLE_MAX}
            autoComplete="off"
            readOnly={saving}
            value={name}
            onChange={({ target }) => setName(target.value)}
            className="min-h-7 outline-hidden type-title placeholder:text-muted"
          />
          <div className="flex flex-wrap gap-1.5">
            <Chip
              {...menu.triggerProps('list')}
              icon="listDots"
              aria-label={fieldLabel(TASKS_COPY.listLabel, listText)}
              disabledReason={placed.length > 0 ? null : whyNoLists(lists.read.status)}
            >
              {listText}
            </Chip>
            <Chip
              {...menu.triggerProps('status')}
              icon="status"
              aria-label={status && fieldLabel(TASKS_COPY.status, status.label)}
              disabledReason={needsList}
            >
              {status?.label ?? TASKS_COPY.status}
            </Chip>
            <Chip
              {...menu.triggerProps('assignee')}
              icon="person"
              aria-label={fieldLabel(TASKS_COPY.assignee, personName)}
              disabledReason={needsList}
            >
              {choices.person?.name ?? TASKS_COPY.assignee}
            </Chip>
            <Chip {...menu.triggerProps('due')} icon="date">
              <span aria-hidden>{[start, due].filter(Boolean).join(' – ') || TASKS_COPY.dueDate}</span>
              <span className="sr-only">{dueChipLabel(due, start)}</span>
            </Chip>
            <Chip
              {...menu.triggerProps('priority')}
              icon="flag"
              aria-label={fieldLabel(TASKS_COPY.priority, PRIORITY_LABELS[choices.priority])}
            >
              {choices.priority === 'none' ? TASKS_COPY.priority : PRIORITY_LABELS[choices.priority]}
            </Chip>
          </div>
          {noLists && <p className="text-muted">{TASKS_COPY.noAddableLists}</p>}
          {lists.read.status === 'failed' && (
            <FormError>
              {TASKS_COPY.listsFailed}{' '}
              <Button variant="link" onClick={lists.retry}>
                {TASKS_COPY.tryAgain}
              </Button>
            </FormError>
          )}
          {problem && !(problem === TASKS_COPY.listsFailed && lists.read.status === 'failed') && (
            <FormError>{problem}</FormError>
          )}
        </div>
        <div className="flex justify-end gap-2 border-border border-t px-4 py-3">
          <Button variant="secondary" size="bar" onClick={onClose}>
            {TASKS_COPY.cancel}
          </Button>
          <Button type="submit" size="bar" busy={saving}>
            {saving ? TASKS_COPY.adding : TASKS_COPY.addTask}
          </Button>
        </div>
      </form>
      {menu.name && menu.card && (
        <AddTaskMenus
          menu={{ name: menu.name, anchor: menu.card.anchor }}
          placed={placed}
          listId={list?.id ?? null}
          recentListIds={recent.ids}
          statuses={list?.statuses ?? []}
          statusKey={status?.key ?? null}
          people={people}
          personId={choices.person?.id ?? null}
          dueDay={choices.dueDay}
          priority={choices.priority}
          today={today}
          onList={(listId) => choose({ listId })}
          onStatus={(statusKey) => choose({ statusKey })}
          onPerson={(person) => choose({ person })}
          // A preset start has no chip of its own, so it goes with a cleared due day.
          onDue={(day) => choose({ dueDay: day, ...(day === null && { startDay: null }) })}
          onPriority={(priority) => choose({ priority })}
          onClose={menu.close}
        />
      )}
    </PickerCard>
  )
}

type ChipProps = ComponentProps<typeof FilterChip> & { readonly icon: TaskIconName }

/**
 * The remaining props must reach `FilterChip`, as they include what `triggerProps` gave the chip
 * to open its menu.
 */
function Chip({ icon, children, ...chip }: ChipProps) {
  return (
    <FilterChip {...chip}>
      <TaskIcon name={icon} />
      <CutText className="max-w-64">{children}</CutText>
    </FilterChip>
  )
}

/** Until one is chosen: of the shown place's lists the one used last, else its first. Those with the status come first. */
function chosenList(
  placed: readonly PlacedList[],
  listId: string | null,
  statusKey: string | null,
  scopeListIds: readonly string[],
  recentIds: readonly string[],
): AddableList | null {
  // A picked list stands alone. Otherwise, with the scope [Hall, Visits] and the recent ids
  // [Visits, Old], this gives [Visits, Hall, Visits]: Old is outside the scope, and the repeat
  // does no harm because the first hit wins.
  const wanted = listId === null ? [...recentIds.filter((id) => scopeListIds.includes(id)), ...scopeListIds] : [listId]
  // Ids that aren't among the lists drop out. A picked list that isn't offered therefore ends in
  // null, and no other list takes its place unasked.
  const lists = wanted.flatMap((id) => placed.find(({ list }) => list.id === id)?.list ?? [])
  // If only Visits has the status `booked`, it wins even when Hall comes first. With no such
  // status anywhere the first list is taken, and with an empty scope and no pick there is none, so
  // the user has to choose.
  return lists.find(({ statuses }) => statuses.some(({ key }) => key === statusKey)) ?? lists[0] ?? null
}

/** Two clients' lists often have one name. */
function nameWithFolder(placed: readonly PlacedList[], { id, name }: AddableList): string {
  // A list without a folder keeps its bare name.
  const folder = placed.find(({ list }) => list.id === id)?.folder
  return folder ? listPath(folder, name) : name
}

/**
 * Asked only while there are no lists to pick, so `ready` means here that the read worked and came
 * back empty.
 */
function whyNoLists(status: 'loading' | 'ready' | 'failed'): string {
  if (status === 'loading') return TASKS_COPY.loadingLists
  return status === 'ready' ? TASKS_COPY.noAddableLists : TASKS_COPY.listsFailed
}

/** Only what was chosen is sent. A status chosen for another list doesn't count. */
function newTask(title: string, list: AddableList, choices: Choices): NewTask {
  const { statusKey, person, startDay, dueDay, priority } = choices
  // Undefined when the list has no such status, and the field is then left out below.
  const status = list.statuses.find(({ key }) => key === statusKey)?.key
  // Spreading null, undefined or false adds nothing, so a name and a list alone give `{ listId:
  // 'Tenders', title: 'Bid' }`. The priority needs its own check, because `none` is a text and
  // would be sent.
  return {
    listId: list.id,
    title,
    ...(status && { status }),
    ...(person && { assigneeId: person.id }),
    ...(startDay && { startDay }),
    ...(dueDay && { dueDay }),
    ...(priority !== 'none' && { priority }),
  }
}
