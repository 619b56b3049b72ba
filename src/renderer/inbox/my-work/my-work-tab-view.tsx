/*
 * Puts the my work box together: the header and view tabs above one tab panel, and the task panel,
 * the add panel and a note that open over it. The `myWork` handle supplies the query and the
 * loaded data; the state kept here is what is open and which note shows. A pressed row becomes the
 * opened task, which feeds the panel's work hook, and changes made there lead back to a reload of
 * the list. After a render that removed the focused element, a last hook finds the focus a new
 * place.
 */
import { type FocusEvent, type ReactNode, useEffect, useId, useMemo, useRef, useState } from 'react'
import type { MyWorkData, MyWorkTask } from '../../../bridge/inbox/my-work'
import { AimedRows } from '../../shared/controls/aimed-rows'
import { useSteady } from '../../shared/controls/use-steady'
import { cx } from '../../shared/cx'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { useSayAfterLeaving } from '../../shared/navigation/late-notes'
import { useTransientMessage } from '../../shared/use-transient-message'
import { InboxWorkspaceChoice } from '../../shared/workspace/inbox-workspace-choice'
import type { WorkspaceSwitch } from '../../shared/workspace/use-workspace-switch'
import { AddTaskPanel } from '../../tasks/add/add-task-panel'
import { taskAddedTo } from '../../tasks/common/task-labels'
import { TasksNote } from '../../tasks/common/tasks-note'
import { useUndoKey } from '../../tasks/data/use-undo-offers'
import { isTaskPanelInUse } from '../../tasks/panel/open-task-panel'
import { focusTaskRow } from '../panels/use-task-panel-dismiss'
import { InboxEmpty, InboxFailed, InboxSkeleton } from '../rows/list-states'
import { MY_WORK_COPY } from './my-work-copy'
import { MyWorkGroups } from './my-work-groups'
import { MyWorkHeader, MyWorkViewSwitch, myWorkViewTabId } from './my-work-header'
import { MyWorkPanel, useMyWorkTaskPanel } from './my-work-panel'
import type { MyWorkHandle } from './use-my-work'

type Props = {
  readonly userId: string
  readonly personName: string
  readonly today: string
  readonly myWork: MyWorkHandle
  readonly change: WorkspaceSwitch
}

/** The my work box: its header, the chosen view's tasks, and what opens over them. */
export function MyWorkTabView({ userId, personName, today, myWork, change }: Props) {
  const { state, query, reloading } = myWork
  const data = state.status === 'ready' ? state.data : null
  // Puts each section directly before its tasks, the order from which `MyWorkGroups` rebuilds the
  // groups. Memoized on `data`, so the array stays the same until the data changes.
  const newest = useMemo(() => data?.sections.flatMap((section) => [section, ...section.tasks]) ?? [], [data])
  // Here, so that `AimedRows` and the focus notice when rows move.
  const entries = useSteady(
    newest,
    (entry) => ('tasks' in entry ? entry.key : entry.id),
    `${data?.view} ${data?.filter}`,
  )
  const panelId = useId()
  // Follows the query and not the data, so the tab panel is named after the chosen tab even before
  // its tasks arrive.
  const tabId = myWorkViewTabId(panelId, query.view)
  const [opened, setOpened] = useOpenedTask(data)
  // Each opening makes a new object, so a late `onClose` can tell by identity whether it still
  // concerns the panel that is open now.
  const [adding, setAdding] = useState<{ readonly anchor: HTMLElement } | null>(null)
  const { message: note, say: showNote } = useTransientMessage()
  const sayAfterLeaving = useSayAfterLeaving()
  // Null takes the note away. Only real text is also passed on to `sayAfterLeaving`.
  function say(text: string | null) {
    showNote(text)
    if (text !== null) sayAfterLeaving(text)
  }
  // Called here even with no task open, so that the undo note and the hidden rows remain after the
  // panel closes.
  const work = useMyWorkTaskPanel(userId, opened, myWork, say)
  const { toast, closeToast, hiddenIds } = work.undo
  useUndoKey(work.undo.offer)
  const noteFocus = useFocusAfterRowLeaves(panelId, tabId)

  async function toggle(task: MyWorkTask) {
    // Awaited first, as a reload started earlier could still read the task as it was before the
    // toggle.
    await myWork.toggle(task)
    if (opened) work.reload() // The panel may show this task, or list it as a subtask.
  }

  /** The focus goes to the row that was open last, which needn't be the one that first opened the panel. */
  function closePanel() {
    // The focus moves while the panel is still mounted, so it isn't lost when the panel's elements
    // are removed.
    if (opened) focusTaskRow(opened.id)
    setOpened(null)
  }

  const choice = { query, panelId, onChoose: myWork.choose }
  // True from the choice of another view or filter until its data arrives. The former rows stay
  // meanwhile and dim after 150 ms, so a quick answer brings no flicker.
  const isOtherQuery = data !== null && (data.view !== query.view || data.filter !== query.filter)
  return (
    <>
      <MyWorkHeader
        {...choice}
        personName={personName}
        glance={data?.glance ?? null}
        isAdding={adding !== null}
        onNewTask={(anchor) => setAdding(adding ? null : { anchor })}
      />
      <MyWorkViewSwitch {...choice} counts={data?.views ?? null} />
      <div
        id={panelId}
        role="tabpanel"
        aria-labelledby={tabId}
        aria-busy={reloading}
        data-panel-open={opened ? '' : undefined}
        onFocus={noteFocus}
        className={cx('grid grid-cols-1 gap-4', isOtherQuery && 'opacity-60 transition-opacity delay-150')}
      >
        <MyWorkBody myWork={myWork} change={change}>
          <MyWorkGroups
            {...{ entries, newest, hiddenIds }}
            openedId={opened?.id ?? null}
            markOf={myWork.markOf}
            onToggle={(task) => void toggle(task)}
            onOpen={(task) => setOpened(task.id === opened?.id ? null : task)}
          />
        </MyWorkBody>
      </div>

      {opened && <MyWorkPanel {...{ userId, opened, work, today, say }} onClose={closePanel} />}
      {adding && (
        <AddTaskPanel
          {...{ userId, today }}
          anchor={adding.anchor}
          place={{ listId: null, statusKey: null }}
          scopeListIds={[]}
          assignee={{ id: userId, name: personName }}
          onAdded={(_task, listName) => {
            // The added task isn't put into the list here; it appears once the reload brings it.
            say(taskAddedTo(listName))
            myWork.reload()
          }}
          onUnconfirmed={myWork.reload}
          // An add that ends late must not close a panel that was opened since.
          onClose={() => setAdding((now) => (now === adding ? null : now))}
        />
      )}
      {toast && <TasksNote key={toast.id} text={toast.message} undo={toast} onClose={closeToast} />}
      {!toast && note !== null && <TasksNote text={note} undo={null} onClose={() => say(null)} />}
    </>
  )
}

/** The groups, or what stands in their place. */
function MyWorkBody({ myWork, change, children }: Pick<Props, 'myWork' | 'change'> & { children: ReactNode }) {
  const { state, reloading, reload } = myWork
  // Every status but `ready` returns from the switch, which is why `state.data` can be read below
  // it.
  switch (state.status) {
    case 'hidden':
    case 'not-available':
      // Only the tab panel is left blank; the header and the tabs still stand above it.
      return null
    case 'loading':
      return <InboxSkeleton status={MY_WORK_COPY.loading} />
    case 'failed':
      return <InboxFailed title={MY_WORK_COPY.failed} reason={state.reason} retrying={reloading} onRetry={reload} />
    case 'needs-workspace':
      return <InboxWorkspaceChoice change={change} />
  }

  // A notice can stand above the empty state as well as above the groups. It is `empty` that
  // decides between those two, not the number of sections.
  const { notice, empty } = state.data
  return (
    <>
      {notice !== null && <p className="text-secondary">{notice}</p>}
      {empty ? <InboxEmpty title={empty.title} sentence={empty.description} /> : <AimedRows>{children}</AimedRows>}
    </>
  )
}

/**
 * The opened task as the newest data lists it. It stays while there is no data, and closes once the data drops it, but
 * never while somebody is in its panel.
 */
function useOpenedTask(data: MyWorkData | null) {
  const [opened, setOpened] = useState<MyWorkTask | null>(null)
  // Looked up by id, because a read can bring a new object for the same task. Null means that
  // nothing is open, that there is no data, or that the data dropped the task.
  const listed = data?.sections.flatMap(({ tasks }) => tasks).find(({ id }) => id === opened?.id) ?? null
  // Set while rendering, so React renders again at once and the panel never paints the outdated
  // object. The comparison ends the loop: on the next pass both are the same object.
  if (listed && listed !== opened) setOpened(listed)
  useEffect(() => {
    // Checked when `data` or `listed` changes. A task kept because its panel was in use is
    // therefore looked at again with the next data, not at the moment somebody leaves the panel.
    if (data && !listed && !isTaskPanelInUse()) setOpened(null)
  }, [data, listed])
  return [opened, setOpened] as const
}

/** When what had the focus leaves the tab panel, its task's row takes it, or else the row in its place, or the tab. */
function useFocusAfterRowLeaves(panelId: string, tabId: string) {
  // The ids are noted while the element still has its place, since a removed row can no longer
  // tell which rows were beside it.
  const last = useRef<{ readonly element: Element; readonly taskIds: readonly string[] } | null>(null)

  // Has no dependency list on purpose: any render may remove the focused element, so each one is
  // followed by this check.
  useEffect(() => {
    if (!last.current || last.current.element.isConnected || !keyboardStillIn()) return
    const { taskIds } = last.current
    // Cleared before the focus moves. Focusing a row in the tab panel runs the handler below at
    // once, and clearing afterwards would wipe out the place it has just noted.
    last.current = null
    // Tries the rows in turn until `keyboardStillIn` no longer holds; a row that has gone leaves
    // the turn to the next. The tab is the last resort.
    for (const id of taskIds) if (keyboardStillIn()) focusTaskRow(id)
    if (keyboardStillIn()) document.getElementById(tabId)?.focus({ preventScroll: true })
  })

  return ({ target }: FocusEvent) => {
    const rows = [...(document.getElementById(panelId)?.querySelectorAll<HTMLElement>('[data-task-id]') ?? [])]
    const index = rows.findIndex((row) => row.contains(target))
    // With rows a, b, c and the focus in b, the order is b, c, a. At either end the missing
    // neighbour is undefined and falls out below. Focus outside the rows gives no ids, which
    // leaves just the tab.
    const nearest = index < 0 ? [] : [rows[index], rows[index + 1], rows[index - 1]]
    last.current = { element: target, taskIds: nearest.flatMap((row) => row?.dataset.taskId ?? []) }
  }
}
