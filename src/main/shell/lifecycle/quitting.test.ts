import { expect, test, vi } from 'vitest'
import type { Log } from '../../backend/logger'
import { finishBeforeQuit } from './finish-before-quit'

function quittingApp(tasks: (() => unknown)[], limitMs?: number, savePage: () => Promise<unknown> = async () => {}) {
  const failures: unknown[] = []
  const log: Log = { debug() {}, info() {}, warn() {}, error: (event, context) => void failures.push([event, context]) }
  let onQuit = (_event: { preventDefault: () => void }) => {}
  const app = {
    gone: false,
    on: (_event: 'before-quit', listener: typeof onQuit) => {
      onQuit = listener
    },
    quit() {
      // It must be cancelable: otherwise `preventDefault` does nothing and the first quit would
      // already count as gone.
      const event = new Event('before-quit', { cancelable: true })
      onQuit(event)
      app.gone = !event.defaultPrevented
    },
  }
  finishBeforeQuit(app, { savePage, tasks, log, limitMs })
  return { app, failures }
}

test('quits once every task has succeeded or failed', async () => {
  const started: string[] = []
  let saved = () => {}
  const saving = new Promise<void>((resolve) => {
    saved = resolve
  })
  const { app, failures } = quittingApp([
    () => started.push('counted'),
    () => saving,
    () => {
      // Thrown synchronously, not as a rejection: it must still be logged and leave the other
      // tasks running.
      throw new Error('No network')
    },
  ])
  app.quit()
  // Held back like the first, but it starts nothing: 'counted' appears once below.
  app.quit() // From the tray, while the tasks run.
  await vi.waitFor(() => expect(failures).toEqual([['quit.task_failed', { error: 'No network' }]]))
  expect([app.gone, started]).toEqual([false, ['counted']])
  saved()
  await vi.waitFor(() => expect(app.gone).toBe(true))
})

test('without tasks, still quits only after Electron has handled the first quit', async () => {
  const { app } = quittingApp([])
  app.quit()
  // These turns run microtasks alone, so the `setImmediate` that leads to the second quit can't
  // have fired yet.
  for (let turn = 0; turn < 20; turn++) await null // Electron runs all microtasks before it finishes handling the event.
  expect(app.gone).toBe(false)
  await vi.waitFor(() => expect(app.gone).toBe(true))
})

test('a task that hangs is given up', async () => {
  // The task never ends, so the 20 ms limit gives it up and logs the one failure.
  const { app, failures } = quittingApp([() => new Promise(() => {})], 20)
  app.quit()
  await vi.waitFor(() => expect(app.gone).toBe(true))
  expect(failures).toHaveLength(1)
})

test('the page saves before the tasks run, and one that hangs is given up with them', async () => {
  const order: string[] = []
  const { app } = quittingApp([() => order.push('task')], undefined, async () => {
    await new Promise((resolve) => setTimeout(resolve, 20))
    order.push('page')
  })
  app.quit()
  await vi.waitFor(() => expect(app.gone).toBe(true))
  expect(order).toEqual(['page', 'task'])

  // Just `setTimeout` is faked, since the final quit still needs a real `setImmediate`.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const slow = quittingApp([() => order.push('task')], undefined, () => new Promise(() => {}))
  slow.app.quit()
  // The page never answers: after 4,000 ms the task starts without it, and at 10,000 ms the page
  // is given up.
  await vi.advanceTimersByTimeAsync(10_000)
  vi.useRealTimers()
  await vi.waitFor(() => expect(slow.app.gone).toBe(true))
  // Three entries are 'page' and 'task' from the first run plus 'task' from this one; the one
  // failure is the hanging page.
  expect([order.length, slow.failures.length]).toEqual([3, 1])
})
