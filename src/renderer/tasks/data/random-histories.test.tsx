// The read, the held pages, the edit queue and undo together, against a platform that answers late, out of order or
// not at all.
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { FIRST_SEED } from '../../../../tests/first-seed'
import type { Task } from '../../../bridge/tasks/task'
import { KeptPagesProvider } from '../../shared/reads/kept-pages'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { HALL, listDataFixture, taskFixture } from '../common/task-fixtures'
import { listScope } from '../screen/placed-scope'
import { useTaskView } from './use-task-view'
import { type TaskWork, useTaskWork } from './use-task-work'

const HISTORIES = 60
const STEPS = 70
const PAGE_SIZE = 3
/**
 * Stands for a request that was never carried out, so the platform's tasks are as before.
 */
const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null } as const

test('every history ends with the screen equal to the platform, and no saved value jumps back', async () => {
  for (let seed = FIRST_SEED; seed < FIRST_SEED + HISTORIES; seed++) await runHistory(seed)
}, 120_000)

/** A title is a number that rises with every edit, so an older value is a lower one. */
async function runHistory(seed: number) {
  let state = seed
  function pick(count: number) {
    // `>>> 0` keeps the state within 0 to 2^32 - 1, so `pick(3)` gives 0, 1 or 2: a state of
    // 3,000,000,000 is 0.698 of the range and gives 2. All chance must come from here, or a seed
    // no longer replays its history.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * count)
  }
  const platform = createPlatform()
  const { result, rerender, unmount } = await renderWork(platform)
  const shown = () => rowsOf(result.current)
  const story: string[] = []
  const message = () => `seed ${seed}: ${story.join(', ')}`

  let version = 0
  const steps: Record<string, (work: TaskWork, task: Task | undefined) => unknown> = {
    edit: (work, task) => task && work.edits.save(task.id, { title: String(++version) }),
    delete: (work, task) => task && pick(3) === 0 && work.undo.deleteTask(task),
    undoDelete: (work) => work.undo.toast?.run(),
    // The app is told of this task at once, while a colleague's is found only by a read.
    add: (work) => pick(2) === 0 && work.adding.onAdded(platform.add('last'), HALL.name),
    colleagueAdds: () => pick(2) === 0 && platform.add('first'),
    // Another key, whose kept answer may be older than the last save.
    switchView: () => pick(2) === 0 && rerender(pick(2) === 0),
    refresh: (work) => work.read.refresh(),
    reload: (work) => pick(3) === 0 && work.reload(),
    more: (work) => work.more.section(HALL.id).load(),
  }
  const names = Object.keys(steps)

  for (let count = 0; count < STEPS; count++) {
    // Half the steps move the network, and the nine others share the rest.
    const name = pick(2) === 0 ? 'network' : (names[pick(names.length)] ?? '')
    // With no rows `pick(0)` is 0 and the task is undefined, which the steps must bear.
    const task = shown()[pick(shown().length)]
    story.push(`${name} ${task?.id}`)
    await act(async () => {
      // One in eight is refused, which matters only to a request that is still to be carried out.
      if (name === 'network') platform.advance(pick, pick(8) === 0)
      else steps[name]?.(result.current, task)
    })
    const ids = shown().map(({ id }) => id)
    expect(new Set(ids).size, message()).toBe(ids.length)
    // With 7 answered, a row at 5 has jumped back, while 9 is a newer edit that may still be on
    // its way.
    const jumpedBack = shown().filter(({ id, title }) => Number(title) < (platform.answeredTitles.get(id) ?? 0))
    expect(jumpedBack, message()).toEqual([])
  }

  await act(async () => result.current.undo.toast?.run())
  await platform.answerAll()
  // Refreshed only once all saves are answered, so this read can't be carried out before one of
  // them.
  await act(async () => result.current.read.refresh())
  // Each round answers what is open and asks for one more page. It ends when that sends no
  // request, as there is no next page.
  do {
    await platform.answerAll()
    await act(async () => result.current.more.section(HALL.id).load())
  } while (platform.isBusy())
  // Compares the order too, so a task in the wrong place fails as well.
  expect(shown(), message()).toEqual(platform.tasks())
  unmount()
}

const rowsOf = ({ data }: TaskWork) => (data?.view === 'list' ? data.sections.flatMap(({ tasks }) => tasks) : [])

async function renderWork(platform: ReturnType<typeof createPlatform>) {
  const scope = listScope('Projects', HALL.id)
  const rendered = renderHook(
    (subtasks: boolean) => useTaskWork(useInboxScope('ada'), useTaskView('ada', scope, 'list', [], subtasks), () => {}),
    {
      initialProps: false,
      wrapper: ({ children }) => <KeptPagesProvider userId="ada">{children}</KeptPagesProvider>,
    },
  )
  // Lets the effects and the workspace's promise run first, as `answerAll` returns at once when no
  // request is waiting.
  await act(async () => {})
  await platform.answerAll()
  return rendered
}

/** A request is first carried out, and its answer arrives in a later step. */
function createPlatform() {
  const newTask = (position: number) => taskFixture(`t${position}`, { title: '0', position })
  let tasks = Array.from({ length: 10 }, (_, position) => newTask(position))
  // Rises for both ends, so no id or position comes twice: after ten tasks, one on top gets -11
  // and the next at the end 12.
  let addedCount = tasks.length
  const answeredTitles = new Map<string, number>()
  const underWay: ((isRefused: boolean) => void)[] = []

  function request<Answer>(carryOut: () => Answer, onAnswered?: (answer: Answer) => void) {
    return new Promise<Answer | typeof UNAVAILABLE>((resolve) => {
      underWay.push((isRefused) => {
        if (isRefused) return resolve(UNAVAILABLE)
        const answer = carryOut()
        // The answer is fixed when the request is carried out. A read can thus arrive after a
        // later rename and still hold the old title.
        underWay.push(() => {
          onAnswered?.(answer)
          resolve(answer)
        })
      })
    })
  }

  // The cursor is a position, not an offset, so tasks added on top don't shift the next page.
  // After 2, positions 3 to 5 come with cursor `5`. When three or fewer remain, the cursor is
  // null.
  function pageAfter(position: number) {
    const rest = tasks.filter((task) => task.position > position)
    const page = rest.slice(0, PAGE_SIZE)
    return { tasks: page, nextCursor: rest.length > PAGE_SIZE ? String(page.at(-1)?.position) : null }
  }

  function rename(taskId: string, title = '') {
    tasks = tasks.map((task) => (task.id === taskId ? { ...task, title } : task))
    const task = tasks.find(({ id }) => id === taskId)
    return task ? ({ status: 'ok', task, changeId: title } as const) : ({ status: 'not-found' } as const)
  }

  fakeBridge({
    workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) },
    tasks: {
      // Starts below every number, because tasks added on top have negative positions.
      view: () =>
        request(() => ({ status: 'ok', data: listDataFixture(pageAfter(Number.NEGATIVE_INFINITY)) }) as const),
      listMore: ({ cursor }) => request(() => ({ status: 'ok', ...pageAfter(Number(cursor)) }) as const),
      // The title is noted when the answer arrives, not when the rename is carried out, since the
      // app can't know of it sooner.
      update: (taskId, { title }) =>
        request(
          () => rename(taskId, title),
          ({ status }) => status === 'ok' && answeredTitles.set(taskId, Number(title)),
        ),
      deleteTask: (taskId) =>
        request(() => {
          tasks = tasks.filter(({ id }) => id !== taskId)
          return { status: 'ok' } as const
        }),
    },
  })

  return {
    tasks: () => tasks,
    answeredTitles,
    isBusy: () => underWay.length > 0,
    add(where: 'first' | 'last') {
      addedCount += 1
      const task = newTask(where === 'first' ? -addedCount : addedCount)
      tasks = where === 'first' ? [task, ...tasks] : [...tasks, task]
      return task
    },
    // The entry is taken out before it runs, because running it may add its answer to the same
    // list.
    advance: (pick: (count: number) => number, isRefused: boolean) =>
      underWay.splice(pick(underWay.length), 1)[0]?.(isRefused),
    async answerAll() {
      // Loops until nothing is left, as a request queues its answer and an answer may lead to new
      // requests.
      while (underWay.length > 0) await act(async () => underWay.shift()?.(false))
    },
  }
}
