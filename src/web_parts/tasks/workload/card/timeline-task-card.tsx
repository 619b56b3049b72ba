/*
 * Shows one task in a popover beside its bar, where status, assignee and dates can be changed on
 * the spot. The card keeps no copy of the task: each control makes a small patch, which `save`
 * sends through editTask with a message for undoing it, and the new values come back in the props.
 * A null editTask turns the same rows into plain text. The card stays open after an edit, except
 * when the task turns out to be gone or is cancelled. It also closes when something that contains
 * the bar scrolls.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { CloseButton } from '../../../../renderer/shared/controls/close-button'
import { watchScrolls } from '../../../../renderer/shared/overlays/watch-scrolls'
import { PRIORITY_LABELS } from '../../../../renderer/shared/tasks/priority-labels'
import { type AssigneePatch, AssigneePicker } from '../../../field-cells/assignee-picker'
import type { PersonOption } from '../../../field-cells/person-picker'
import { ReadOnlyFace } from '../../../field-cells/read-only-face'
import { pillLabelFor, type StatusColumn, statusCategoryFor } from '../../../field-cells/status-vocabulary'
import { SharedStatusPicker } from '../../../field-cells/statuses/shared-status-picker'
import { XeluAvatar } from '../../../field-cells/xelu-avatar'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { Popover } from '../../../kit/overlays/anchored-popover'
import type { ElementRef } from '../../../kit/overlays/place-anchored-panel'
import type { IssueRow } from '../../saves/issue-row'
import type { TaskPatch } from '../../saves/task-patch'
import type { EditTask } from '../edits/use-timeline-task-edit'
import {
  assigneeToastMessage,
  datesToastMessage,
  hoursText,
  statusToastMessage,
  TIMELINE_TASK_CARD_COPY,
  taskCardDatesText,
} from '../workload-copy'
import { resolveRailAssignee } from './rail-assignee'
import { TaskDateRangePicker } from './task-date-range-picker'

/**
 * Stands for a null estimate or an empty list label. An estimate of 0 isn't null, so it goes to
 * hoursText.
 */
const NO_VALUE = '—'
const FACE_SIZE = 'size-5 text-[0.5625rem]'
/**
 * Fixed and not made from the task, so they suit a single open card at a time.
 */
const STATUS_IDS = {
  trigger: 'task-card-status',
  panel: 'task-card-statuses',
  option: (value: string) => `task-card-status-${value}`,
}

/**
 * Who shows the card decides when it goes: onClose only asks for it, and the popover below is open
 * for as long as the card is mounted.
 */
type TimelineTaskCardProps = {
  readonly task: IssueRow
  /** The task's bar. */
  readonly anchorRef: ElementRef
  readonly statusColumns: readonly StatusColumn[]
  readonly listLabel: string
  readonly users: readonly PersonOption[]
  readonly agents: readonly PersonOption[]
  /** Null for who may only read the task. */
  readonly editTask: EditTask | null
  /** Each change places the card again. */
  readonly placementNonce: unknown
  readonly onClose: () => void
  readonly onOpenTask: () => void
}

/** A task beside its bar, with what is changed most. */
export function TimelineTaskCard(props: TimelineTaskCardProps) {
  const { task, anchorRef, statusColumns, listLabel, users, agents, editTask, onClose, onOpenTask } = props
  const { id, title, status, priority, plannedStartAt: start, dueDate: due, timeEstimateMs } = task
  // Spans everything below the header, so that the first button found in it at opening isn't the
  // one that closes the card.
  const bodyRef = useRef<HTMLDivElement>(null)
  const copy = TIMELINE_TASK_CARD_COPY

  // An effect event sees the newest onClose without being a dependency, so the scroll watcher
  // isn't set up again at each render. preventScroll keeps the focus from pulling the bar back
  // into view against the scroll in progress.
  const closeToBar = useEffectEvent(() => {
    anchorRef.current?.focus({ preventScroll: true })
    onClose()
  })
  useEffect(
    () =>
      watchScrolls(({ target }) => {
        // Closes only for a scroller around the bar, since that moves the bar away from the card.
        // Scrolling a list inside the card doesn't contain the bar, and leaves it open.
        if (target instanceof Node && anchorRef.current && target.contains(anchorRef.current)) closeToBar()
      }),
    [anchorRef],
  )

  // Waits for the answer, and closes only on 'gone'. Any other answer leaves the card as it is.
  // Without editTask nothing is sent.
  async function save(edit: TaskPatch, undoMessage: string) {
    if ((await editTask?.(id, edit, undoMessage)) === 'gone') onClose()
  }
  // The message names the new status, not the old. A cancelled status closes the card at once,
  // without waiting for the save; other statuses leave it open.
  function changeStatus(next: string) {
    void save({ status: next }, statusToastMessage(pillLabelFor(next, statusColumns)))
    if (statusCategoryFor(next, statusColumns) === 'cancelled') onClose()
  }
  // The patch holds just the changed field, but the message needs both dates, so the other comes
  // from the task. With a start of 6 May and a due date moved from 9 to 12 May, only dueDate is
  // saved, and the message gets 6 and 12 May.
  function changeDate(field: 'start' | 'due', iso: string | null) {
    const edit = field === 'start' ? { plannedStartAt: iso } : { dueDate: iso }
    void save(edit, datesToastMessage(field === 'start' ? iso : start, field === 'due' ? iso : due))
  }

  return (
    <Popover
      anchorRef={anchorRef}
      open
      onClose={onClose}
      onReady={() => bodyRef.current?.querySelector('button')?.focus()}
      align="start"
      fitToAnchorSide
      placementNonce={props.placementNonce}
      ariaLabel={title}
      className="w-80 p-0!"
    >
      <header className="flex items-start gap-2 py-2 pr-2 pl-4">
        <h2 dir="auto" className="wrap-anywhere min-w-0 grow py-1 text-left type-heading">
          {title}
        </h2>
        <CloseButton onClose={closeByButton} />
      </header>
      <div ref={bodyRef}>
        <dl className="grid gap-0.5 px-4 pb-3">
          <CardRow label={copy.status}>
            <SharedStatusPicker
              value={status}
              statusColumns={statusColumns}
              ownOnly
              ids={STATUS_IDS}
              readOnly={!editTask}
              onChange={changeStatus}
            />
          </CardRow>
          <CardRow label={copy.assignee}>
            <TaskCardAssignee
              task={task}
              users={users}
              agents={agents}
              onChange={editTask && ((edit, label) => void save(edit, assigneeToastMessage(label)))}
            />
          </CardRow>
          <CardRow label={copy.dates}>
            {editTask ? (
              <>
                {!start && due && <span className="mr-3 text-muted">{copy.noStart} →</span>}
                <TaskDateRangePicker startIso={start} dueIso={due} onChange={changeDate} />
              </>
            ) : (
              <ReadOnlyFace kind="due-date">{taskCardDatesText(start, due)}</ReadOnlyFace>
            )}
          </CardRow>
          <CardRow label={copy.estimate}>{timeEstimateMs === null ? NO_VALUE : hoursText(timeEstimateMs)}</CardRow>
          <CardRow label={copy.priority}>{PRIORITY_LABELS[priority]}</CardRow>
          <CardRow label={copy.list}>{listLabel || NO_VALUE}</CardRow>
        </dl>
        <footer className="border-border border-t p-2">
          <FoundationButton className="w-full" onClick={onOpenTask}>
            {copy.openTask}
          </FoundationButton>
        </footer>
      </div>
    </Popover>
  )

  // Does the same as closeToBar, which can't be used here: React allows effect events to be called
  // only from effects. As a function declaration it is hoisted, so the markup above can refer to
  // it.
  function closeByButton() {
    anchorRef.current?.focus({ preventScroll: true })
    onClose()
  }
}

/**
 * The value is cut off when too long, and that would clip the outline of a focused control as
 * well. The padding makes room for it, and the equal negative margin keeps the row's size
 * unchanged.
 */
function CardRow({ label, children }: { readonly label: string; readonly children: ReactNode }) {
  return (
    <div className="grid min-h-8 grid-cols-[5.5rem_1fr] items-center gap-2">
      <dt className="text-muted type-caption">{label}</dt>
      <dd dir="auto" data-tip-cut className="-m-1.5 min-w-0 truncate p-1.5 text-left">
        {children}
      </dd>
    </div>
  )
}

/**
 * Of the task only the two assignee ids are needed, in the same shape as a patch. So the present
 * and a newly picked assignee can both go through resolveRailAssignee.
 */
type TaskCardAssigneeProps = Pick<TimelineTaskCardProps, 'users' | 'agents'> & {
  readonly task: AssigneePatch
  /** Gets the new assignee's name too, or null for nobody. */
  readonly onChange: ((edit: AssigneePatch, label: string | null) => void) | null
}

/**
 * Builds one face for both uses: alone for a reader, inside a button with a picker for an editor.
 * With neither id set, a dashed circle takes the avatar's place.
 */
function TaskCardAssignee({ task, users, agents, onChange }: TaskCardAssigneeProps) {
  const triggerRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  const { assigneeUserId: userId, assigneeAgentId: agentId } = task
  const { label, isAgent, imageUrl } = resolveRailAssignee(task, users, agents)
  const face = (
    <span className="flex min-w-0 items-center gap-1.5">
      {userId || agentId ? (
        <XeluAvatar name={label} userId={userId} agent={isAgent} imageUrl={imageUrl} sizeClassName={FACE_SIZE} />
      ) : (
        <span aria-hidden className="size-5 shrink-0 rounded-full border border-edge border-dashed" />
      )}
      <span dir="auto" data-tip-cut className="truncate">
        {label}
      </span>
    </span>
  )
  // Comes after the hooks, so that their order is the same if editing is later allowed or
  // withdrawn.
  if (!onChange) return face

  // Looks up the name of the pick, not of the current assignee. For nobody it passes null instead
  // of the "unassigned" label that the lookup would give, so the message can tell the two cases
  // apart.
  function assign(edit: AssigneePatch) {
    const isNobody = !edit.assigneeUserId && !edit.assigneeAgentId
    onChange?.(edit, isNobody ? null : resolveRailAssignee(edit, users, agents).label)
  }
  return (
    <>
      <button
        ref={triggerRef}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="-mx-1.5 inline-flex min-h-7 max-w-full items-center rounded-control px-1.5 -outline-offset-2 hover:bg-hover any-pointer-coarse:min-h-11"
      >
        {face}
      </button>
      <AssigneePicker
        anchorRef={triggerRef}
        open={isOpen}
        onClose={() => setOpen(false)}
        assigned={task}
        users={users}
        agents={agents}
        onChange={assign}
        ariaLabel={TIMELINE_TASK_CARD_COPY.assignee}
        testIdPrefix="task-card-assignee"
      />
    </>
  )
}
