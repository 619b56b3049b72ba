/*
 * Shows a button with the number of tasks that have no date, and a panel that lists them. Pressing
 * a row's button closes the panel and hands the task's id to the parent, which does the scheduling
 * and passes back which tasks are being saved. The count and the list come separately: with 50 in
 * total and 20 listed, the badge says 50 and the last line speaks of the other 30. The text for an
 * empty tray needs both to be empty.
 */
import { CalendarClock } from 'lucide-react'
import { useRef, useState } from 'react'
import { Button } from '../../../../renderer/shared/controls/button'
import { isFirstClick } from '../../../../renderer/shared/controls/is-first-click'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { Popover } from '../../../kit/overlays/anchored-popover'
import { WorkloadAvatar } from '../board/load-parts'
import type { WorkloadTask } from '../model/workload-task'
import { dueThisWeekLabel, noDateMoreText, WORKLOAD_REDESIGN_COPY } from '../workload-copy'

const NO_DATE = 'No date'
const TRAY_MAX_HEIGHT_PX = 420

type NoDateTrayProps = {
  readonly tasks: readonly WorkloadTask[]
  /** May exceed the list. */
  readonly total: number
  /**
   * Other tasks are listed too, but without a button to schedule them.
   */
  readonly editableIds: ReadonlySet<string>
  /**
   * Only the presence of an id matters here: it makes the row's button busy and gives the reason
   * why it is disabled. The number isn't read.
   */
  readonly savingIds: ReadonlyMap<string, number>
  /**
   * Called after the panel has been told to close, so progress shows in the panel only if it is
   * opened again.
   */
  readonly onSchedule: (taskId: string) => void
}

/** The tasks that wait for a day. */
export function WorkloadV3NoDate({ tasks, total, editableIds, savingIds, onSchedule }: NoDateTrayProps) {
  // Serves both as the point where the panel is anchored and as the place to which focus returns.
  const buttonRef = useRef<HTMLButtonElement>(null)
  // Takes the focus once the popover is ready. Its `tabIndex` of -1 lets code focus it without
  // adding a stop for the Tab key.
  const panelRef = useRef<HTMLDivElement>(null)
  const [isOpen, setOpen] = useState(false)
  const { noDateTitle, noDateEmpty, dueThisWeek, dueSaving } = WORKLOAD_REDESIGN_COPY

  function schedule(taskId: string) {
    // Focus moves while the pressed button is still there. If a focused element is removed, the
    // browser drops the focus to the page's body, and a keyboard user loses their place.
    buttonRef.current?.focus()
    setOpen(false)
    onSchedule(taskId)
  }
  return (
    <>
      <Button
        ref={buttonRef}
        variant="secondary"
        size="bar"
        aria-label={`${NO_DATE}, ${total} ${total === 1 ? 'task' : 'tasks'}`}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <StripIcon icon={CalendarClock} size={16} />
        {NO_DATE}
        <span
          aria-hidden
          data-count={total}
          className="rounded-full bg-subtle px-1.5 text-secondary tabular-nums type-caption before:content-[attr(data-count)]"
        />
      </Button>
      <Popover
        anchorRef={buttonRef}
        open={isOpen}
        onClose={() => setOpen(false)}
        onReady={() => panelRef.current?.focus()}
        align="end"
        maxHeight={TRAY_MAX_HEIGHT_PX}
        ariaLabel={noDateTitle}
        className="w-96"
      >
        <div ref={panelRef} tabIndex={-1} className="outline-hidden">
          <h2 className="px-2 py-1.5 type-heading">{noDateTitle}</h2>
          {total === 0 && tasks.length === 0 && <p className="px-2 pb-2 text-muted">{noDateEmpty}</p>}
          <ul>
            {tasks.map(({ id, title, assignee }) => (
              <li key={id} className="flex min-h-11 items-center gap-2.5 px-2">
                <WorkloadAvatar
                  person={{ key: id, userId: assignee.kind === 'human' ? assignee.id : null, label: assignee.label }}
                />
                <span dir="auto" data-tip-cut className="min-w-0 grow truncate text-left">
                  {title}
                </span>
                {editableIds.has(id) && (
                  <Button
                    variant="secondary"
                    size="small"
                    aria-label={dueThisWeekLabel(title)}
                    busy={savingIds.has(id)}
                    disabledReason={savingIds.has(id) ? dueSaving : null}
                    onClick={(event) => isFirstClick(event) && schedule(id)}
                  >
                    {dueThisWeek}
                  </Button>
                )}
              </li>
            ))}
          </ul>
          {tasks.length > 0 && total > tasks.length && (
            <p className="px-2 py-1.5 text-muted type-caption">{noDateMoreText(total - tasks.length)}</p>
          )}
        </div>
      </Popover>
    </>
  )
}
