import { createListeners } from '../../../bridge/create-listeners'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import type { ShutdownTask } from '../../backend/quit-hooks'

type QuittingApp = {
  readonly on: (event: 'before-quit', listener: (event: { readonly preventDefault: () => void }) => void) => unknown
  readonly quit: () => void
}
export type QuitHolder = ReturnType<typeof finishBeforeQuit>

const TASK_LIMIT_MS = 10_000

/** Holds the first quit back until every task has ended, and gives up on one that hangs. */
export function finishBeforeQuit(app: QuittingApp, tasks: readonly ShutdownTask[], log: Log, limitMs = TASK_LIMIT_MS) {
  let stage: 'running' | 'finishing' | 'quitting' = 'running'
  let finishing: Promise<unknown> = Promise.resolve()
  const stayOpenListeners = createListeners()

  app.on('before-quit', (event) => {
    if (stage === 'quitting') return
    event.preventDefault()
    // Not while Electron is still handling this quit: it would ignore the next one and stay open.
    if (stage === 'running') void finishTasks().then(() => setImmediate(() => app.quit()))
  })

  async function finishTasks() {
    if (stage === 'running') {
      stage = 'finishing'
      finishing = Promise.all(tasks.map(finish))
    }
    await finishing
    stage = 'quitting'
  }

  async function finish(task: ShutdownTask) {
    try {
      await withTimeLimit(task, limitMs)
    } catch (error) {
      log.error('quit.task_failed', { error: errorMessage(error) })
    }
  }

  return {
    /** Runs the tasks ahead of a quit that can't be held back. That quit then goes through at once. */
    finishTasks,
    /** The announced quit didn't come. A later one runs the tasks again. */
    stayOpen() {
      if (stage !== 'quitting') return
      stage = 'running'
      stayOpenListeners.notify()
    },
    /** The tasks have run and the app goes on after all: whatever they stopped must start again. */
    onStayOpen: stayOpenListeners.add,
  }
}

async function withTimeLimit(task: ShutdownTask, limitMs: number) {
  let timer: NodeJS.Timeout | undefined
  const late = new Promise((_resolve, reject) => {
    timer = setTimeout(() => reject(new Error(`A shutdown task did not end within ${limitMs} ms`)), limitMs)
  })
  await Promise.race([Promise.resolve().then(task), late]).finally(() => clearTimeout(timer))
}
