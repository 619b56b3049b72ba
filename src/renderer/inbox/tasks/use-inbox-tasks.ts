/*
 * Keeps the task list and the person's own changes side by side in one store, and joins them only
 * while rendering. Reads are numbered, and each mark remembers the number it holds for, so a list
 * that was asked for before a change was answered can't undo what the person sees.
 */
import { useEffect, useState, useSyncExternalStore } from 'react'
import type { InboxTaskEntry, InboxTaskList } from '../../../bridge/inbox/inbox-tasks'
import { useSayUnlessShown, withSubject } from '../../shared/navigation/late-notes'
import { createSnapshot } from '../../shared/reads/create-snapshot'
import { inboxRefusalOutcome } from '../../shared/reads/inbox-refusal-outcome'
import { INBOX_STALE_AFTER_MS, useReadWhenOnline, useWindowReturn } from '../../shared/reads/use-window-return'
import { afterRefusal, asThrown, hasFailed, type ReadState, shownState } from '../data/read-state'
import type { KnownScope } from '../data/use-inbox'
import { type KeptMark, type KeptMarks, taskChangeOutcome, taskMarkOf, tasksWithMarks } from './task-marks'
import { taskTitle } from './task-text'

export type InboxTasks = ReturnType<typeof useInboxTasks>

type State = {
  readonly list: ReadState<InboxTaskList>
  readonly reloading: boolean
  readonly marks: KeptMarks
  /** The number of the read whose list is shown. Reads count from 1. */
  readonly shownRead: number
}

/** The person's own tasks. Nothing is read until they are `shown`. */
export function useInboxTasks(scope: KnownScope, shown: boolean) {
  const say = useSayUnlessShown(shown)
  const [store] = useState(() => createInboxTasks(Date.now, say))
  useEffect(() => {
    if (shown) store.readIfOutdated()
  }, [store, shown])
  useWindowReturn(() => shown && store.reloadIfStale())

  const { list, reloading, marks, shownRead } = useSyncExternalStore(store.subscribe, store.get)
  useReadWhenOnline(hasFailed(list) && !reloading, store.reload)
  return {
    list: shownState(list, scope.canPickWorkspace),
    rows: list.status === 'ready' ? tasksWithMarks(list.data.tasks, marks, shownRead) : [],
    reloading,
    reload: store.reload,
    outdate: store.outdate,
    toggle: store.toggle,
    markOf: (task: InboxTaskEntry) => taskMarkOf(marks, task, shownRead),
  }
}

function createInboxTasks(now: () => number, say: (text: string) => void) {
  const store = createSnapshot<State>({ list: { status: 'loading' }, reloading: false, marks: new Map(), shownRead: 0 })
  let readsStarted = 0
  let isOutdated = true
  // Until a first answer comes, `now() - Infinity` is below the limit, so a window return starts
  // no read.
  let answeredAt = Number.POSITIVE_INFINITY

  // Copies the map instead of changing the one in the snapshot. A later mark for the same task
  // replaces the earlier one.
  const keep = (kept: KeptMark) => store.change({ marks: new Map(store.get().marks).set(kept.task.id, kept) })

  async function read() {
    const number = ++readsStarted
    // Cleared before the wait, so an `outdate()` during the read still leads to another read.
    isOutdated = false
    store.change({ reloading: true })
    const answer = await vemra.inbox.tasks().catch(asThrown('inbox.tasks_failed'))
    // Only the newest read may answer. If read 2 starts while read 1 is out, answer 1 is dropped
    // and `reloading` stays true until answer 2.
    if (number !== readsStarted) return
    answeredAt = now()
    if (answer !== 'thrown' && answer.status === 'ok') {
      const list = { status: 'ready', data: answer.tasks, refreshFailed: false } as const
      store.change({ reloading: false, list, shownRead: number })
    } else {
      // `shownRead` stays as it was, so a failed read ends no marks.
      store.change({ reloading: false, list: afterRefusal(store.get().list, inboxRefusalOutcome(answer)) })
    }
  }

  async function toggle(task: InboxTaskEntry, isDone: boolean) {
    // While a change to the same task is on its way, a second press does nothing.
    if (!task.canEdit || store.get().marks.get(task.id)?.mark.busy) return
    const verb = isDone ? 'reopen' : 'done'
    keep({ task, mark: { done: isDone, busy: true, message: null }, until: null, messageUntil: null })
    const change = isDone ? vemra.inbox.reopenTask : vemra.inbox.markTaskDone
    const answer = await change(task.id).catch(asThrown(`inbox.task_${verb}_failed`))
    const { mark, readAgain } = taskChangeOutcome(verb, isDone, answer)
    if (mark.message !== null) say(withSubject(mark.message, taskTitle(task)))
    // Taken before `read()`, which raises the counter at once. With 3 reads started, `until` is 3
    // and `messageUntil` becomes 4: list 4 drops the done state but still shows the message, and
    // list 5 drops both. Without a new read both are 3.
    const until = readsStarted
    if (readAgain) void read()
    keep({ task, mark, until, messageUntil: readsStarted })
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    reload: () => void read(),
    toggle: (task: InboxTaskEntry, isDone: boolean) => void toggle(task, isDone),
    /** The tasks were changed elsewhere on the page, and are read again when they are next shown. */
    outdate() {
      isOutdated = true
    },
    readIfOutdated() {
      if (isOutdated) void read()
    },
    reloadIfStale() {
      if (!store.get().reloading && now() - answeredAt >= INBOX_STALE_AFTER_MS) void read()
    },
  }
}
