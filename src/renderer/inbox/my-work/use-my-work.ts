import { useEffect, useState, useSyncExternalStore } from 'react'
import type { MyWorkData, MyWorkQuery, MyWorkSection, MyWorkTask } from '../../../bridge/inbox/my-work'
import { handRests } from '../../shared/controls/hand-rests'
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
  /** The sections as they stood, while the tasks keep their places. */
  readonly places: readonly MyWorkSection[] | null
  /** By task id. A task's done state is always the server's, so only `busy` and `message` count. */
  readonly marks: ReadonlyMap<string, TaskMark>
  /** Whether the server offers my work. Null while that isn't known. */
  readonly available: boolean | null
}

const FRESH: State = {
  query: { view: 'open', filter: null },
  read: { status: 'loading' },
  reloading: false,
  places: null,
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
    if (shown) store.showNewest()
    else store.forgetPlaces()
  }, [store, shown])
  useWindowReturn(() => shown && store.reloadIfStale())

  const { query, read, reloading, places, marks, available } = useSyncExternalStore(store.subscribe, store.get)
  useReadWhenOnline(hasFailed(read) && !reloading, store.reload)
  const state: MyWorkState = read.status === 'not-available' ? read : shownState(read, scope.canPickWorkspace)
  return {
    ...{ scope, state, available, query, reloading, places },
    choose: store.choose,
    reload: store.reload,
    showNewest: store.showNewest,
    toggle: store.toggle,
    markOf: ({ id, done }: MyWorkTask): TaskMark => ({ ...(marks.get(id) ?? UNMARKED), done }),
  }
}

function createMyWork(now: () => number, say: (text: string) => void) {
  const store = createSnapshot(FRESH)
  const changing = new Set<string>()
  /** By task id: the done state that a change without an answer asked for. A read that shows it ends the message. */
  const unsettled = new Map<string, boolean>()
  const listedIds = new Set<string>()
  /** The next answer keeps no places: the person is elsewhere, or waits for what they have asked for or added. */
  let isAwaited = false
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
      void keepPlaces(before.status === 'ready' ? before.data.sections : [], answer.myWork.sections)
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

  /** Until the hand rests, so that a press reaches the task that it was aimed at. What the person waits for shows at once. */
  async function keepPlaces(before: readonly MyWorkSection[], newest: readonly MyWorkSection[]) {
    const places = store.get().places ?? before
    const standing = idsOf(places)
    const comesBack = [...idsOf(newest)].some((id) => listedIds.has(id) && !standing.has(id))
    for (const id of standing) listedIds.add(id)
    store.change({ places: isAwaited || comesBack || idsOf(before).size === 0 ? null : places })
    isAwaited = false
    await handRests()
    store.change({ places: null })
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

  const reload = () => void read(store.get().query)
  function forgetPlaces() {
    isAwaited = true
    store.change({ places: null })
  }
  function choose(query: MyWorkQuery) {
    forgetPlaces()
    void read(query)
  }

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
    forgetPlaces,
    /** Reads again, and keeps no places. */
    showNewest: () => choose(store.get().query),
    toggle,
    reloadIfStale() {
      if (!store.get().reloading && now() - answeredAt >= INBOX_STALE_AFTER_MS) reload()
    },
  }
}

const idsOf = (sections: readonly MyWorkSection[]) =>
  new Set(sections.flatMap(({ tasks }) => tasks.map(({ id }) => id)))
