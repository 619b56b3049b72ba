/*
 * Puts the panel of one task together: the head with its actions, a note about a failed save, the
 * title, two tabs and the share sheet. Edits go straight to the host's callbacks and return as a
 * new `task`. The conversation and the share sheet are remembered by task id, not by a yes or no,
 * so they lapse when another task is shown. The chosen tab is not tied to a task and stays as it
 * is.
 */
import { useId, useState } from 'react'
import { PANEL_COPY } from '../../shared/tasks/panel-copy'
import { TASKS_COPY, UNDO_COPY } from '../common/tasks-copy'
import type { TaskMenuItem } from '../pickers/task-menu-button'
import { TaskShareSheet } from './connections/task-share-sheet'
import { TaskConversation } from './conversation/task-conversation'
import { PanelDetails } from './panel-details'
import {
  PanelIconButton,
  PanelMoreMenu,
  PanelSheet,
  type PanelTab,
  SaveNote,
  SubtaskPath,
  TaskPanelTabs,
  TaskTrail,
  tabId,
  tabPanelId,
} from './panel-frame'
import { TaskTitleField } from './task-panel-fields'
import type { TaskPanelProps } from './task-panel-props'

const PANEL_ACTION_COPY = { copyLink: 'Copy link', move: 'Move to list…' }

/** One task in full, as the content of a `Drawer` of the width "task". Its sections start over with another task. */
export function TaskPanel(props: TaskPanelProps) {
  const { userId, task, list, people, parents, placed, failure, onChange, onRetry, onDismiss, onOpenTask } = props
  // Joins tabs and tab panels: `tabId` and `tabPanelId` build matching ids from it, and `useId`
  // keeps them apart from those of another panel on the page.
  const idPrefix = useId()
  const [tab, setTab] = useState<PanelTab>('details')
  const [sharingId, setSharingId] = useState<string | null>(null)
  // The conversation is read when it is first shown, and then stays, so that a half-written comment survives.
  const [conversationId, setConversationId] = useState<string | null>(null)
  // Setting state while rendering makes React render again at once, and the comparison ends that
  // after one round. With "Details" open, a switch from "a" to "b" leaves "a" here, so b's
  // conversation isn't mounted until its tab is chosen.
  if (tab === 'conversation' && conversationId !== task.id) setConversationId(task.id)
  // The panel that isn't chosen is hidden, not unmounted, so its state survives a change of tab.
  const tabPanel = (name: PanelTab) =>
    ({
      role: 'tabpanel',
      id: tabPanelId(idPrefix, name),
      'aria-labelledby': tabId(idPrefix, name),
      hidden: name !== tab,
    }) as const

  // The `div` around the title has `tabIndex={-1}` so that it can take the focus after Enter in
  // the title. Retry is offered only if the failure says it can help.
  return (
    <PanelSheet
      titleId={props.titleId}
      title={task.title}
      contentKey={task.id}
      fills={tab === 'conversation'}
      onClose={props.onClose}
      head={
        <>
          {placed && <TaskTrail placed={placed} onOpen={props.onOpenPlace} />}
          <span className="ml-auto shrink-0 px-2 text-muted tabular-nums type-caption">{task.key}</span>
          <PanelIconButton
            icon="share"
            label={TASKS_COPY.share}
            title={task.canEdit ? undefined : PANEL_COPY.viewOnly}
            run={task.canEdit ? () => setSharingId(task.id) : undefined}
          />
          <PanelIconButton icon="link" label={PANEL_ACTION_COPY.copyLink} run={() => props.onCopyLink(task)} />
          <PanelMoreMenu items={moreItems(props)} />
        </>
      }
      note={
        failure && (
          <SaveNote message={failure.message} onRetry={failure.canRetry ? onRetry : undefined} onDismiss={onDismiss} />
        )
      }
    >
      <div tabIndex={-1} className="outline-hidden">
        {parents.length > 0 && <SubtaskPath parents={parents} onOpen={(index) => onOpenTask(parents[index] ?? task)} />}
        <TaskTitleField
          title={task.title}
          trailed={placed !== null || parents.length > 0}
          canEdit={task.canEdit}
          onSave={(title) => onChange({ title })}
        />
        <TaskPanelTabs tab={tab} idPrefix={idPrefix} onTab={setTab} />
      </div>
      <div {...tabPanel('details')}>
        <PanelDetails {...props} />
      </div>
      <div {...tabPanel('conversation')}>
        {conversationId === task.id && (
          <TaskConversation
            {...{ userId, task, list }}
            members={people}
            isShown={tab === 'conversation'}
            taskRead={props.detail.state}
          />
        )}
      </div>
      <TaskShareSheet
        open={sharingId === task.id}
        taskId={task.id}
        people={people}
        list={list}
        onClose={() => setSharingId(null)}
      />
    </PanelSheet>
  )
}

/**
 * An item that isn't allowed stays in the menu with the reason in `off`. Moving depends on
 * `canEdit` and deleting on `canDelete`, so one can be on while the other is off.
 */
function moreItems({ task, onMove, onOpenOnWeb, onDelete }: TaskPanelProps): TaskMenuItem[] {
  return [
    {
      key: 'move',
      label: PANEL_ACTION_COPY.move,
      icon: 'moveTo',
      run: (anchor) => onMove(task, anchor),
      off: task.canEdit ? undefined : PANEL_COPY.viewOnly,
    },
    { key: 'web', label: TASKS_COPY.openInVemra, icon: 'expand', run: () => onOpenOnWeb(task) },
    {
      key: 'delete',
      label: UNDO_COPY.deleteTask,
      icon: 'trash',
      run: () => onDelete(task),
      off: task.canDelete ? undefined : UNDO_COPY.deleteOff,
      ruleAbove: true,
      danger: true,
    },
  ]
}
