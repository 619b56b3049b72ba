/*
 * Puts the timeline screen together: the bar with its tools, the scrolling lanes, the side panels
 * and the quick card. The tasks read from the bridge pass through a fixed chain: a version's dates
 * are laid over them if one is previewed, then they are grouped and sorted, then folded lists are
 * left out, and last the running drag is applied for drawing. Date changes go out through
 * `onReschedule`, whether they come from a drag or from the panel of undated tasks. While a
 * version is previewed, `locked` turns dragging off and is handed to the sections and that panel.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import type { TimelineViewData } from '../../../../bridge/tasks/task-view'
import { Button } from '../../../shared/controls/button'
import { cx } from '../../../shared/cx'
import { restoreFocus } from '../../../shared/focus/restore-focus'
import { daysBetween } from '../../../shared/tasks/days'
import { toggledSet } from '../../../shared/toggled'
import { useLatest } from '../../../shared/use-latest'
import { findTask } from '../../common/find-task'
import { TaskIcon } from '../../common/task-icon'
import { listTitle } from '../../common/task-labels'
import { TASKS_COPY } from '../../common/tasks-copy'
import { ToolWord } from '../../common/tool-word'
import type { TaskAdding } from '../../data/use-task-work'
import type { TaskViewActions } from '../../data/use-view-actions'
import type { Adding } from '../../screen/task-overlays'
import { useClearSelectionOnEscape } from '../../selection/use-task-selection'
import { NoDateButton } from '../day-controls'
import { InToolsRow } from '../in-tools-row'
import { FailureLines } from '../quick-card/failure-lines'
import { TaskQuickCard } from '../quick-card/task-quick-card'
import { dayMiddle, weekGrid } from './axis/timeline-axis'
import { TimelineBar, TimelineTicks } from './axis/timeline-bar'
import { type TimelineDays, zoomOf } from './axis/timeline-days'
import { useTimelineScroll } from './axis/use-timeline-scroll'
import { NoDatePanel } from './panels/no-date-panel'
import { TimelinePreviewBar, TimelineVersionsPanel } from './panels/timeline-versions-panel'
import { useTimelineVersions } from './panels/use-timeline-versions'
import { linkedIds, TimelineDependencyOverlay } from './rows/dependency-overlay'
import { NAME_CELL_CLASS, ROW_CLASS } from './rows/row-look'
import { dateChange } from './rows/task-dates'
import type { RowShared } from './rows/timeline-row'
import { type Reschedule, useTimelineDrag } from './rows/use-timeline-drag'
import type { TimelineChoices } from './timeline-choices'
import { TIMELINE_COPY, VERSIONS_COPY } from './timeline-copy'
import { TimelineOptionsMenu } from './timeline-options-menu'
import { listGroups, TimelineSection } from './timeline-sections'

/** What the screen holds for the timeline alone. */
export type TimelineControls = {
  /**
   * Holds the asked-for window and the zoom, and the steps that change them.
   */
  readonly days: TimelineDays
  readonly choices: TimelineChoices
  /** A read is in flight. */
  readonly pending: boolean
  /** Changes whenever an edit has been saved. */
  readonly savesKey: unknown
  /**
   * Handed on to the sections unchanged, as are `onAddTask` and `added`; this view doesn't read
   * them.
   */
  readonly addingAnchor: HTMLElement | null
  readonly onAddTask: (preset: Adding) => void
  /**
   * Takes a list of changes, so that several picked tasks can move in one call. Scheduling an
   * undated task sends a list of one.
   */
  readonly onReschedule: Reschedule
  readonly onRefresh: () => void
}

type TaskTimelineViewProps = TimelineControls & {
  readonly data: TimelineViewData
  readonly today: string
  readonly actions: TaskViewActions
  readonly added: TaskAdding
  readonly onOpenTask: (taskId: string) => void
}

/**
 * One state holds the name of the open panel, so opening one closes the other.
 */
type Panel = 'no-date' | 'versions'

export function TaskTimelineView(props: TaskTimelineViewProps) {
  const { data, days, choices, today, actions, added, addingAnchor, onAddTask, onOpenTask, onReschedule } = props
  const { pending, savesKey, onRefresh } = props
  // The id is kept rather than the task, so the card shows the task as it stands after each new
  // read.
  const [cardId, setCardId] = useState<string | null>(null)
  const [picked, setPicked] = useState<ReadonlySet<string>>(new Set())
  const [panel, setPanel] = useState<Panel | null>(null)
  // Kept as state and not as a ref, because the overlay needs another render once the element
  // exists.
  const [rowsBox, setRowsBox] = useState<HTMLElement | null>(null)
  const noDateButton = useRef<HTMLButtonElement>(null)
  const versionsButton = useRef<HTMLButtonElement>(null)

  // The axis is the window that was asked for, not the one that was read, so a slow read never holds the lanes back.
  const { from, to } = days.days
  const { ppd } = zoomOf(days.zoom)
  // Both end days belong to the axis, hence the added 1: from the 1st to the 7th is a difference
  // of 6 but makes 7 lanes. The memo keeps the object the same between renders, which `shared`
  // depends on.
  const axis = useMemo(() => ({ from, days: daysBetween(from, to) + 1, ppd }), [from, to, ppd])
  const scroll = useTimelineScroll(axis, days, !pending)
  // The versions are told of the open panel, of reads in flight and of saved edits, and ask for a
  // refresh after a restore.
  const versions = useTimelineVersions(data.scope, days.days, {
    isPanelOpen: panel === 'versions',
    pending,
    savesKey,
    onRestored: onRefresh,
  })
  const { previewDates } = versions
  // An empty map still counts as a preview; only null means the present.
  const locked = previewDates !== null
  // The preview's bar goes, and takes the focused button along.
  useEffect(() => {
    // The work is in the cleanup, which runs when `locked` turns false again. The button is looked
    // up at that moment, not when the preview starts.
    if (!locked) return undefined
    return () => restoreFocus(() => versionsButton.current)
  }, [locked])

  // During a preview, tasks that have no date now but had one in that version join the dated ones.
  // Then the version's dates are spread over each task. A task that the version doesn't know gets
  // nothing spread over it and keeps its current dates.
  const tasks = useMemo(() => {
    if (!previewDates) return data.tasks
    const datedThen = data.unscheduled.tasks.filter(({ id }) => previewDates.has(id))
    return [...data.tasks, ...datedThen].map((task) => ({ ...task, ...previewDates.get(task.id) }))
  }, [data, previewDates])
  // Grouping uses the tasks before the drag is applied. Sorted by start date, a row would
  // otherwise jump to another place while its bar is still being dragged.
  const groups = useMemo(() => listGroups(data.lists, tasks, choices.sort), [data.lists, tasks, choices.sort])
  // The order is that of the rows on screen, and the tasks of folded lists are missing. The drag
  // and the dependency lines work on this list, so neither touches a bar that isn't shown.
  const drawn = useMemo(
    () => groups.flatMap((group) => (choices.collapsed.has(group.list.id) ? [] : group.tasks)),
    [groups, choices.collapsed],
  )
  const { press, preview, dragging } = useTimelineDrag({
    ppd,
    tasks: drawn,
    picked,
    disabled: locked,
    onDrop: onReschedule,
  })
  // The overlay gets the dates as dragged, so the lines follow the bars before anything is saved.
  const drawnNow = useMemo(() => drawn.map(preview), [drawn, preview])
  const linked = useMemo(() => linkedIds(data.dependencies), [data.dependencies])
  const { namePx } = scroll
  // Joins what shifts the bars sideways: the first day, the width of a day and the width of the
  // name column. The overlay gets it as one string, which compares by value.
  const layoutKey = `${from} ${ppd} ${namePx}`

  // The row handlers read this when they are called. That way a new `actions` object or
  // `onOpenTask` doesn't change `shared`, and so doesn't make the rows render again.
  const latest = useLatest({ actions, onOpenTask })
  const { weekends, todayLine } = choices.layers
  // One object for all sections and rows, and its identity matters, since the sections are
  // memoized. Anything that changes often, such as the picked tasks or the drag, is passed beside
  // it and not inside.
  const shared = useMemo<RowShared>(
    () => ({
      ...{ axis, press, people: data.members },
      grid: weekGrid(axis, weekends),
      todayAt: todayLine ? dayMiddle(today, axis) : null,
      onOpen: (taskId) => latest.current.onOpenTask(taskId),
      // A second call for the same task closes its card, and a call for another task moves the
      // card there.
      onCard: (taskId) => setCardId((now) => (now === taskId ? null : taskId)),
      // The update works from the current set, so this handler needs no `picked` from the render
      // and can stay the same.
      onPick: (taskId) => setPicked((now) => toggledSet(now, taskId)),
      onDelete: (task) => latest.current.actions.onDelete(task),
      onColor: ({ id }, timelineColor) => latest.current.actions.onEdit(id, { timelineColor }),
    }),
    [axis, press, data.members, weekends, todayLine, today, latest],
  )

  const togglePanel = (which: Panel) => setPanel(panel === which ? null : which)
  // The button gets the focus before the panel goes, since the close button inside would take the
  // focus along. `togglePanel` doesn't do this, as it is called from the panel's own button.
  function closePanel() {
    const button = panel === 'versions' ? versionsButton : noDateButton
    button.current?.focus()
    setPanel(null)
  }
  // Clearing puts in a new empty set, as the state is read-only and never changed in place.
  useClearSelectionOnEscape({ count: picked.size, clear: () => setPicked(new Set()) })
  // The task gets a single day, with start and end both on the day where it was dropped.
  const schedule = (task: Task, day: string) => onReschedule([dateChange(task, { startDay: day, dueDay: day })])
  const closeCard = useCallback(() => setCardId(null), [])
  // This can be null while `cardId` is set, when the read data no longer holds the task. The card
  // is still rendered then and gets null for both task and list.
  const cardTask = cardId === null ? null : findTask(data, cardId)
  // The width spans the name column and all lanes: 240 pixels of names and 30 days of 40 pixels
  // make 1440. `--name` passes the column's width down to the styles of the rows.
  const columns = { '--name': `${namePx}px`, width: namePx + axis.days * ppd }

  return (
    <>
      <TimelineBar
        zoom={days.zoom}
        middle={scroll.middle}
        onToday={days.goToday}
        onStep={(by) => days.step(by, scroll.middleNow())}
        onZoom={(zoom) => days.setZoom(zoom, { day: scroll.middleNow(), x: 'middle' })}
      >
        <InToolsRow>
          <NoDateButton
            ref={noDateButton}
            count={data.unscheduled.total}
            open={panel === 'no-date'}
            onClick={() => togglePanel('no-date')}
          />
          <Button
            ref={versionsButton}
            variant="quiet"
            size="bar"
            className="relative"
            aria-expanded={panel === 'versions'}
            onClick={() => togglePanel('versions')}
          >
            <TaskIcon name="history" />
            <ToolWord>{VERSIONS_COPY.panel}</ToolWord>
          </Button>
          <TimelineOptionsMenu choices={choices} />
        </InToolsRow>
      </TimelineBar>
      <TimelinePreviewBar control={versions} />
      <FailureLines data={data} actions={actions} />
      <div className="flex min-h-0 flex-1 border-border border-t">
        <div
          ref={scroll.attach}
          data-timeline-scroll
          tabIndex={-1}
          onScroll={scroll.onScroll}
          className={cx(
            'isolate min-w-0 flex-1 scroll-pt-9 overflow-auto overscroll-x-contain bg-surface outline-hidden [overflow-anchor:none]',
            dragging && 'select-none',
          )}
        >
          <div style={columns}>
            <div className={cx(ROW_CLASS, 'sticky top-0 z-20 border-border border-b bg-surface')}>
              <div className={cx(NAME_CELL_CLASS, 'text-secondary type-caption')}>{TASKS_COPY.task}</div>
              <TimelineTicks axis={axis} today={today} />
            </div>
            <div ref={setRowsBox} className="relative">
              {groups.map((group) => (
                <TimelineSection
                  key={group.list.id}
                  title={listTitle(
                    group.list,
                    groups.map(({ list }) => list),
                  )}
                  {...{
                    group,
                    choices,
                    picked,
                    linked,
                    cardId,
                    preview,
                    shared,
                    locked,
                    addingAnchor,
                    onAddTask,
                    added,
                  }}
                  today={data.window.today}
                />
              ))}
              <TimelineDependencyOverlay
                box={rowsBox}
                dependencies={data.dependencies}
                tasks={drawnNow}
                layoutKey={layoutKey}
              />
            </div>
          </div>
        </div>
        {panel === 'no-date' && (
          <NoDatePanel
            {...data.unscheduled}
            {...{ today, locked, onOpenTask }}
            lists={data.lists}
            dayAtPoint={scroll.dayAtPoint}
            onSchedule={schedule}
            onMissed={() => actions.say(TIMELINE_COPY.missedDrop)}
            onClose={closePanel}
          />
        )}
        {panel === 'versions' && <TimelineVersionsPanel control={versions} onClose={closePanel} />}
      </div>
      {data.totalBars !== null && data.totalBars > data.tasks.length && (
        <p className="border-border border-t px-4 py-1.5 text-secondary type-caption sm:px-8">
          {TIMELINE_COPY.showingBars(data.tasks.length, data.totalBars)}
        </p>
      )}
      {cardId !== null && (
        <TaskQuickCard
          {...{ today, actions, onOpenTask }}
          task={cardTask}
          list={data.lists.find(({ id }) => id === cardTask?.listId) ?? null}
          people={data.members}
          onClose={closeCard}
        />
      )}
    </>
  )
}
