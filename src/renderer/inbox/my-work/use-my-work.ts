import { useEffect, useState, useSyncExternalStore } from 'react'
import type { MyWorkData, MyWorkQuery, MyWorkTask } from '../../../bridge/inbox/my-work'
import { useSayUnlessShown, withSubject } from '../../shared/navigation/late-notes'
import { createSnapshot } from '../../shared/reads/create-snapshot'
import { inboxRefusalOutcome } from '../../shared/reads/inbox-refusal-outcome'
import { INBOX_STALE_AFTER_MS, useReadWhenOnline, useWindowReturn } from '../../shared/reads/use-window-return'
import { beginUndoableChange } from '../../shared/undo-offers'
import { unanswered } from '../../shared/writes/settle'
import { afterRefusal, asThrown, hasFailed, type ReadState, type ShownState, shownState } from '../data/read-state'
import type { KnownScope } from '../data/use-inbox'
import { type TaskMark, taskChangeOutcome, UNMARKED } from '../tasks/task-marks'
import { taskTitle } from '../tasks/task-text'

export type MyWorkHandle = ReturnType<typeof useMyWork>
type MyWorkState = ShownState<MyWorkData> | { readonly status: 'not-available' }

type State = {
  /** The last one asked for. While `reloading`, the data may still be that of another. */
  readonly query: MyWorkQuery
  readonly read: ReadState<MyWorkData> | { readonly status: 'not-available' }
  readonly reloading: boolean
  /** By task id. A task's done state is always the server's, so only `busy` and `message` count. */
  readonly marks: ReadonlyMap<string, TaskMark>
  /** Whether the server offers my work. Null while that isn't known. */
  readonly available: boolean | null
}

const FRESH: State = {
  query: { view: 'open', filter: null },
  read: { status: 'loading' },
  reloading: false,
  marks: new Map(),
  available: null,
}

/** The person's tasks as the server groups them. It also reads while not `shown`, to learn whether to offer its tab. */
export function useMyWork(scope: KnownScope, shown: boolean, today: string) {
  const say = useSayUnlessShown(shown)
  const [store] = useState(() => createMyWork(Date.now, say))
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new day regroups the tasks.
  useEffect(() => store.reload(), [store, today])
  // A task may have been ticked off, or a proposed one approved, in the inbox meanwhile.
  useEffect(() => {
    if (shown) store.reload()
  }, [store, shown])
  useWindowReturn(() => shown && store.reloadIfStale())

  const { query, read, reloading, marks, available } = useSyncExternalStore(store.subscribe, store.get)
  useReadWhenOnline(hasFailed(read) && !reloading, store.reload)
  const state: MyWorkState = read.status === 'not-available' ? read : shownState(read, scope.canPickWorkspace)
  return {
    ...{ scope, state, available, query, reloading },
    choose: store.choose,
    reload: store.reload,
    toggle: store.toggle,
    markOf: ({ id, done }: MyWorkTask): TaskMark => ({ ...(marks.get(id) ?? UNMARKED), done }),
  }
}

function createMyWork(now: () => number, say: (text: string) => void) {
  const store = createSnapshot(FRESH)
  const changing = new Set<string>()
  /** By task id: the done state that a change without an answer asked for. A read that shows it ends the message. */
  const unsettled = new Map<string, boolean>()
  let readsStarted = 0
  let answeredAt = Number.POSITIVE_INFINITY

  async function read(query: MyWorkQuery) {
    const number = ++readsStarted
    const before = store.get().read
    store.change({ query, reloading: true, read: before.status === 'ready' ? before : FRESH.read })
    const answer = await vemra.inbox.myWork(query).catch(asThrown('inbox.my_work_failed'))
    if (number !== readsStarted) return
    answeredAt = now()

    if (answer !== 'thrown' && answer.status === 'ok') dropSettled(answer.myWork)
    const marks = new Map([...store.get().marks].filter(([, { message }]) => message !== null))
    const settle = (read: State['read'], available: boolean | null) =>
      store.change({ read, available, marks, reloading: false })
    if (answer !== 'thrown' && answer.status === 'ok') {
      return settle({ status: 'ready', data: answer.myWork, refreshFailed: false }, true)
    }
    if (answer !== 'thrown' && answer.status === 'not-available') return settle({ status: 'not-available' }, false)

    // Another view's tasks must not stay under this view's tab.
    const outcome = inboxRefusalOutcome(answer)
    const isSameQuery =
      before.status === 'ready' && before.data.view === query.view && before.data.filter === query.filter
    const available = outcome.status === 'hidden' ? null : (store.get().available ?? true)
    settle(isSameQuery ? afterRefusal(before, outcome) : outcome, available)
  }

  function dropSettled({ sections }: MyWorkData) {
    const tasks = sections.flatMap((section) => section.tasks)
    const marks = new Map(store.get().marks)
    for (const [id, wanted] of unsettled) {
      if (tasks.find((task) => task.id === id)?.done === !wanted) continue
      unsettled.delete(id)
      marks.delete(id)
    }
    store.change({ marks })
  }

  const choose = (query: MyWorkQuery) => void read(query)
  const reload = () => choose(store.get().query)

  /** The circle stays busy until the read that follows shows the task's new state. */
  async function toggle(task: MyWorkTask) {
    const { id, done } = task
    if (changing.has(id)) return
    const setMark = (mark: TaskMark) => store.change({ marks: new Map(store.get().marks).set(id, mark) })
    const verb = done ? 'reopen' : 'done'
    const busy = { done, busy: true, message: null }
    beginUndoableChange()
    changing.add(id)
    unsettled.delete(id)
    setMark(busy)
    const change = done ? vemra.inbox.reopenTask : vemra.inbox.markTaskDone
    const answer = await change(id).catch(asThrown(`inbox.my_work_${verb}_failed`))
    changing.delete(id)
    if (answer === 'thrown' || unanswered(answer)) unsettled.set(id, !done)

    const { mark, readAgain } = taskChangeOutcome(verb, done, answer)
    const isChanged = mark.message === null
    if (mark.message !== null) say(withSubject(mark.message, taskTitle(task)))
    setMark(isChanged ? busy : mark)
    if (isChanged || readAgain) reload()
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    choose,
    reload,
    toggle,
    reloadIfStale() {
      if (!store.get().reloading && now() - answeredAt >= INBOX_STALE_AFTER_MS) reload()
    },
  }
}
