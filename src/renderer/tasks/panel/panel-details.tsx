/*
 * Lays out the task's details from two sources: the host's row, which is there from the start, and
 * the detail read, which fills in the rest. Once that read is ready, it adds custom fields,
 * pictures, subtasks and time. Attachments, connections, repeats and history fetch their own data,
 * so they also show when the detail read has failed, but not while it is loading or when the task
 * is gone. Saves go through two hooks that share the read and the host's `onSaved`.
 */
import { useState } from 'react'
import { PANEL_COPY } from '../../shared/tasks/panel-copy'
import { TaskAttachments } from './attachments/task-attachments'
import { TaskConnections } from './connections/task-connections'
import { TaskRepeat } from './connections/task-repeat'
import { TaskDescription } from './description/task-description'
import { CustomFields } from './fields/custom-fields'
import { TaskHistory } from './history/task-history'
import { PanelDetailNote, SaveNote, TaskAdders } from './panel-frame'
import { PICTURES_COPY } from './pictures/lightbox'
import { PanelPictures } from './pictures/panel-pictures'
import { Subtasks } from './subtasks/subtasks'
import { TaskPanelFields } from './task-panel-fields'
import type { TaskPanelProps } from './task-panel-props'
import { TimeSection } from './time/time-section'
import { useDirectSaves, usePanelSaves } from './use-panel-saves'

/** The Details tab. The task's own fields work from the host's row, whatever becomes of the detail read. */
export function PanelDetails({
  userId,
  task,
  placed,
  onUndone,
  detail: read,
  list,
  people,
  today,
  onChange,
  onOpenTask,
  onSaved,
}: TaskPanelProps) {
  const { canEdit } = task
  // Null for every state but ready, so the code below tests `detail` for content and `read.state`
  // for the reason it is missing.
  const detail = read.state.status === 'ready' ? read.state.detail : null
  const saves = usePanelSaves(read, onSaved)
  const { addSubtask, saveField, readDescription, saveDescription } = useDirectSaves(task.id, read, onSaved)
  // A count, not a flag, so that every request to add reaches `Subtasks` as a new value. It never
  // falls while the panel stays mounted, so the section remains open after the first press.
  const [addAsked, setAddAsked] = useState(0)

  // Null means the subtasks couldn't be read, an empty list that there are none. A task without an
  // entry of its own in the map falls under the second. `saves.shown` is laid over each subtask
  // before it is listed.
  const subtasks = detail?.unread.includes('subtasks') ? null : (detail?.subtasks[task.id] ?? []).map(saves.shown)
  // Unread subtasks count as shown, or the panel would offer to add a first one to a task that may
  // have some. The section below is hidden, not unmounted, so `Subtasks` is already there when the
  // count goes from 0 to 1.
  const showsSubtasks = subtasks === null || subtasks.length > 0 || addAsked > 0

  return (
    <div className="grid grid-cols-1 divide-y divide-border *:py-3 *:first:pt-0">
      <TaskPanelFields
        task={task}
        list={list}
        people={people}
        today={today}
        onChange={onChange}
        moreRows={
          detail && (
            <CustomFields fields={detail.fields} people={people} today={today} canEdit={canEdit} onSave={saveField} />
          )
        }
      />
      {detail || read.state.status === 'loading' ? (
        <TaskDescription
          taskId={task.id}
          title={task.title}
          value={detail?.description ?? null}
          canEdit={canEdit}
          readStored={readDescription}
          onSave={saveDescription}
        />
      ) : (
        <PanelDetailNote state={read.state} onRetry={read.refresh} />
      )}
      {detail && (
        <>
          {detail.unread.includes('pictures') && <p className="text-muted">{PICTURES_COPY.allUnread}</p>}
          <PanelPictures taskId={task.id} title={task.title} ids={detail.pictures ?? []} />
          <div className="grid grid-cols-1 gap-2">
            {!showsSubtasks && (
              <TaskAdders
                onSubtask={canEdit ? () => setAddAsked(addAsked + 1) : undefined}
                offReason={PANEL_COPY.viewOnly}
              />
            )}
            <div hidden={!showsSubtasks}>
              <Subtasks
                subtasks={subtasks}
                complete={detail.subtasksComplete}
                statuses={list?.statuses ?? []}
                people={people}
                today={today}
                canAdd={canEdit}
                addAsked={addAsked}
                onSave={saves.save}
                onOpen={onOpenTask}
                onAdd={addSubtask}
              />
            </div>
            {saves.message && <SaveNote message={saves.message} onDismiss={saves.dismiss} />}
          </div>
          <TimeSection
            taskId={task.id}
            time={detail.time}
            canEdit={canEdit}
            today={today}
            onChange={(time) => read.patch((current) => ({ ...current, time }))}
            onUnconfirmed={read.refresh}
          />
        </>
      )}
      {/* These read for themselves. They wait for the detail only so that it doesn't push them down. */}
      {read.state.status !== 'loading' && read.state.status !== 'gone' && (
        <>
          <TaskAttachments taskId={task.id} canEdit={canEdit} />
          <TaskConnections
            key={task.listId}
            taskId={task.id}
            canEdit={canEdit}
            spaceId={placed?.space.id ?? null}
            userId={userId}
            people={people}
            onChanged={() => onSaved?.()}
          />
          <TaskRepeat taskId={task.id} canEdit={canEdit} today={today} current={detail?.recurrence} />
          <TaskHistory
            taskId={task.id}
            taskTitle={task.title}
            onUndone={() => {
              // An undo can change what the detail holds as well as the host's row, so both are
              // read again.
              read.refresh()
              onUndone()
            }}
          />
        </>
      )}
    </div>
  )
}
