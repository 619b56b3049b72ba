import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'

type QuittingApp = {
  readonly on: (event: 'before-quit', listener: (event: { readonly preventDefault: () => void }) => void) => unknown
  readonly quit: () => void
}
type ShutdownTask = () => unknown

const TASK_LIMIT_MS = 10_000

/** Holds the first quit back until every task has ended, and gives up on one that hangs. */
export function finishBeforeQuit(app: QuittingApp, tasks: readonly ShutdownTask[], log: Log, limitMs = TASK_LIMIT_MS) {
  let stage: 'running' | 'finishing' | 'quitting' = 'running'

  app.on('before-quit', (event) => {
    if (stage === 'quitting') return
    event.preventDefault()
    if (stage === 'finishing') return
    stage = 'finishing'
    void Promise.all(tasks.map(finish)).then(() => setImmediate(quit))
  })

  /** Must not run while Electron is still handling the first quit: it would ignore this one and stay open. */
  function quit() {
    stage = 'quitting'
    app.quit()
  }

  async function finish(task: ShutdownTask) {
    try {
      await withTimeLimit(task, limitMs)
    } catch (error) {
      log.error('quit.task_failed', { error: errorMessage(error) })
    }
  }
}

async function withTimeLimit(task: ShutdownTask, limitMs: number) {
  let timer: NodeJS.Timeout | undefined
  const late = new Promise((_resolve, reject) => {
    timer = setTimeout(() => reject(new Error(`A shutdown task did not end within ${limitMs} ms`)), limitMs)
  })
  await Promise.race([Promise.resolve().then(task), late]).finally(() => clearTimeout(timer))
}
