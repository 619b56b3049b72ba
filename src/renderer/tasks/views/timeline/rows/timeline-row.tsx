/*
 * Renders a task as a row of two cells: its title with the menu and assignee, and a lane with its
 * mark, if the axis gives one. The mark is a button of its own inside the clickable row. A press
 * on it goes to `shared.press` with a drag mode chosen by where the pointer is, and a click opens
 * the card or picks the task. The helpers for position and shape serve both the row and `FarMark`,
 * so that dependency lines meet a task at the same place whether or not its row is rendered.
 */
import { type CSSProperties, type KeyboardEvent, type MouseEvent, memo, useRef } from 'react'
import type { Task, TaskPerson } from '../../../../../bridge/tasks/task'
import { TONE_CLASS } from '../../../../shared/controls/tone-class'
import { cx } from '../../../../shared/cx'
import { restoreFocus } from '../../../../shared/focus/restore-focus'
import { shortDay } from '../../../../shared/tasks/days'
import { PersonFace } from '../../../common/person-face'
import { barLabel } from '../../../common/task-labels'
import { TONE_FILL } from '../../../structure/place-marks'
import { CARD_ANCHOR_ATTRIBUTE, cardOpener } from '../../quick-card/card-anchor'
import { ROW_COPY } from '../../row-copy'
import { type TimelineAxis, type TimelineMark, timelineMark } from '../axis/timeline-axis'
import { NAME_CELL_CLASS, ROW_CLASS, ROW_PX } from './row-look'
import type { DragMode } from './task-dates'
import type { TimelineDrag } from './use-timeline-drag'
import { TIMELINE_COLORS, useTimelineTaskMenu } from './use-timeline-task-menu'

/**
 * The widest zone at each end of a bar where a press stretches it instead of moving it.
 */
const EDGE_PX = 8
/**
 * `w-2` and `max-w-1/3` match `EDGE_PX` and the third in `modeAt`, so the resize cursor shows
 * where a press stretches. Change them together.
 */
const HANDLE_CLASS = 'absolute inset-y-0 flex w-2 max-w-1/3 cursor-ew-resize items-center justify-center'
/**
 * Shows only while the pointer is over the mark, whose button carries `group/mark`.
 */
const GRIP_CLASS = 'h-2.5 w-0.5 rounded-full bg-current opacity-0 group-hover/mark:opacity-60'

/** What all rows have in common. While it keeps its identity, a drag renders only the rows that move. */
export type RowShared = {
  readonly axis: TimelineAxis
  readonly grid: CSSProperties | undefined
  /** In percent. Null draws no line. */
  readonly todayAt: number | null
  readonly people: readonly TaskPerson[]
  readonly press: TimelineDrag['press']
  readonly onOpen: (taskId: string) => void
  readonly onCard: (taskId: string) => void
  readonly onPick: (taskId: string) => void
  readonly onDelete: (task: Task) => void
  readonly onColor: (task: Task, color: string) => void
}

type TimelineRowProps = { readonly task: Task; readonly picked: boolean; readonly shared: RowShared }

/** `gap` is the room above it that rows would take which aren't rendered. */
export const TimelineRow = memo(function TimelineRow({
  task,
  picked,
  shared,
  gap,
}: TimelineRowProps & { gap: number }) {
  const row = useRef<HTMLDivElement>(null)
  function remove() {
    // Both are looked up before the deletion, since the row may be out of the document afterwards
    // and would then have no sibling or section.
    const [next, section] = [row.current?.nextElementSibling, row.current?.closest('section')]
    shared.onDelete(task)
    // Focus goes to the first button of the next row, or to the first one of the section if
    // nothing with a button follows.
    restoreFocus(() => next?.querySelector('button') ?? section?.querySelector('button'))
  }
  const menu = useTimelineTaskMenu(task, remove, shared.onColor)
  // Is null if the axis has no place for the task. The lane then stays empty, but the title and
  // the menu still work.
  const mark = timelineMark(task, shared.axis)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the title is the button whose click arrives here.
    <div
      ref={row}
      data-task-id={task.id}
      data-item-key={task.id}
      style={{ marginTop: gap }}
      onClick={() => shared.onOpen(task.id)}
      onKeyDown={menu.onKeyDown}
      className={cx(ROW_CLASS, 'group/row')}
    >
      <div className={cx(NAME_CELL_CLASS, 'group-hover/row:bg-subtle')}>
        <button
          type="button"
          dir="auto"
          data-tip-cut
          onContextMenu={menu.onContextMenu}
          className={cx('min-w-0 grow truncate text-left', task.status.closed && 'text-muted line-through')}
        >
          {task.title}
        </button>
        {menu.more}
        {task.assignee && <PersonFace person={task.assignee} people={shared.people} named />}
      </div>
      <div style={shared.grid} className="relative group-hover/row:bg-hover">
        <TodayLine at={shared.todayAt} />
        {mark && (
          <TimelineBarMark
            {...{ task, mark, picked, shared }}
            onContextMenu={menu.onContextMenu}
            onKeyDown={menu.onBarKeyDown}
          />
        )}
      </div>
    </div>
  )
})

type FarMarkProps = { readonly task: Task; readonly index: number; readonly axis: TimelineAxis }

/** Stands, unseen, where the mark of a row that isn't rendered would be, so that its dependency lines can be measured. */
export const FarMark = memo(function FarMark({ task, index, axis }: FarMarkProps) {
  // The top margin replaces the row: with rows of 36 px, index 5 stands 180 px down. The inner
  // span carries the attribute by which the overlay finds marks.
  const mark = timelineMark(task, axis)
  if (!mark) return null
  return (
    <span style={{ ...markStyle(mark), marginTop: index * ROW_PX }} className={markClass(mark)}>
      <span data-timeline-bar={task.id} className={shapeClass(task, mark)} />
    </span>
  )
})

export function TodayLine({ at }: { readonly at: number | null }) {
  // Only null draws nothing. A plain truth test would also drop the line at 0 percent, the left
  // edge of the lane.
  if (at === null) return null
  return <span style={{ left: `${at}%` }} className="pointer-events-none absolute inset-y-0 w-px bg-accent" />
}

type MarkProps = TimelineRowProps & {
  readonly mark: TimelineMark
  readonly onContextMenu: (event: MouseEvent) => void
  readonly onKeyDown: (event: KeyboardEvent) => void
}

function TimelineBarMark({ task, mark, picked, shared, onContextMenu, onKeyDown }: MarkProps) {
  const { id, startDay, dueDay, canEdit } = task
  // A missing day is passed on as null instead of being formatted.
  const label = barLabel(startDay && shortDay(startDay), dueDay && shortDay(dueDay))
  // A colour that isn't in the list, or none at all, falls back to the tone of the status.
  const tone = TIMELINE_COLORS.find((color) => color === task.timelineColor) ?? task.status.tone
  const isBar = mark.kind === 'bar'
  // Without a due day there is no end to pull, so a press anywhere on such a bar moves it.
  const stretches = isBar && canEdit && dueDay !== null

  function onMouseDown(event: MouseEvent) {
    // Measured at the press, as zooming or scrolling may have changed the place and width since
    // the last render.
    const { left, width } = event.currentTarget.getBoundingClientRect()
    shared.press(event, task, stretches ? modeAt(event.clientX - left, width) : 'move')
  }
  function onClick(event: MouseEvent) {
    // The row has a click handler that opens the task, and it would run as well if the click went
    // on to it.
    event.stopPropagation()
    // `press` ignores a mouse down with Shift, so picking never starts a drag.
    if (event.shiftKey) shared.onPick(id)
    else shared.onCard(id)
  }

  return (
    <button
      type="button"
      {...{ onMouseDown, onClick, onContextMenu, onKeyDown, onKeyUp: revealAfterTab, [CARD_ANCHOR_ATTRIBUTE]: id }}
      aria-haspopup="dialog"
      aria-label={cardOpener(task.title, label)}
      aria-pressed={picked}
      data-tip={canEdit ? undefined : ROW_COPY.cannotChange}
      style={markStyle(mark)}
      className={cx(
        markClass(mark),
        'group/mark select-none scroll-ml-(--name) rounded-control',
        canEdit ? 'cursor-grab' : 'cursor-default',
        picked && 'ring-2 ring-accent',
        task.status.closed && 'opacity-60',
      )}
    >
      <span
        data-timeline-bar={id}
        className={cx(
          shapeClass(task, mark),
          'forced-colors:border',
          isBar ? cx('relative inset-ring inset-ring-current/50 rounded-control', TONE_CLASS[tone]) : TONE_FILL[tone],
        )}
      >
        {stretches &&
          ['left-0', 'right-0'].map((side) => (
            <span key={side} className={cx(HANDLE_CLASS, side)}>
              <span className={GRIP_CLASS} />
            </span>
          ))}
      </span>
    </button>
  )
}

/**
 * The browser takes a mark under the name column for visible. A scroll padding on the box would tell it better, but
 * would also scroll the lanes whenever a name takes the focus.
 */
function revealAfterTab({ key, currentTarget }: KeyboardEvent) {
  // The keyup of Tab arrives at the element that has just received the focus, so this runs for the
  // mark that was tabbed to. With "nearest", a mark already in full view doesn't scroll.
  if (key === 'Tab') currentTarget.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

function markStyle(mark: TimelineMark): CSSProperties {
  // A mark that isn't a bar has no width in percent. Its size comes from its classes.
  return { left: `${mark.left}%`, width: mark.kind === 'bar' ? `${mark.width}%` : undefined }
}

/**
 * For a mark that isn't a bar, `left` is its centre, hence the shift by half its own width. A very
 * short bar still gets a minimum width.
 */
function markClass({ kind }: TimelineMark): string {
  return cx(
    'absolute top-1.5 flex h-6 items-center justify-center',
    kind === 'bar' ? 'min-w-2' : 'w-6 -translate-x-1/2',
  )
}

function shapeClass({ milestone }: Task, { kind }: TimelineMark): string {
  // The shape fills a bar, while other marks are a square turned by 45 degrees, larger for a
  // milestone than for a task.
  return kind === 'bar' ? 'size-full' : cx('rotate-45 rounded-xs', milestone ? 'size-3.5' : 'size-2.5')
}

/** A narrow bar keeps a third of itself for moving. */
function modeAt(x: number, width: number): DragMode {
  // A bar 60 px wide has edges of 8: x = 5 is "start", 30 is "move" and 55 is "end". At 12 px the
  // edges shrink to 4, which leaves the stretch from 4 to 8 for moving.
  const edge = Math.min(EDGE_PX, width / 3)
  if (x < edge) return 'start'
  return x > width - edge ? 'end' : 'move'
}
