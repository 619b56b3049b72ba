import { createListeners } from '../../../bridge/create-listeners'
import { startTimer, within } from '../../../bridge/time/start-timer'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import type { ShutdownTask } from '../../backend/quit-hooks'

type Preventable = { readonly preventDefault: () => void }
type QuittingApp = {
  readonly on: (event: 'before-quit', listener: (event: Preventable) => void) => unknown
  readonly quit: () => void
}
type Options = {
  /** Runs ahead of the tasks, since they save what the page hands over. */
  readonly savePage: () => Promise<unknown>
  readonly tasks: readonly ShutdownTask[]
  /** Run once all others have ended. */
  readonly lastTasks?: readonly ShutdownTask[]
  readonly log: Log
  /** For everything together. */
  readonly limitMs?: number
}
export type QuitHolder = ReturnType<typeof finishBeforeQuit>

const SHUTDOWN_LIMIT_MS = 10_000
/** A page that takes longer goes on saving while the tasks run. */
const PAGE_FIRST_MS = 4_000

/** Holds the first quit back until the page has saved and every task has ended, and gives up on what hangs. */
export function finishBeforeQuit(
  app: QuittingApp,
  { savePage, tasks, lastTasks = [], log, limitMs = SHUTDOWN_LIMIT_MS }: Options,
) {
  let stage: 'running' | 'finishing' | 'quitting' = 'running'
  let finishing: Promise<unknown> = Promise.resolve()
  const stayOpenListeners = createListeners()

  function holdBack(event: Preventable) {
    if (stage === 'quitting') return
    event.preventDefault()
    // Not while Electron is still handling this quit: it would ignore the next one and stay open.
    if (stage === 'running') void finishTasks().then(() => setImmediate(() => app.quit()))
  }
  app.on('before-quit', holdBack)

  async function finishTasks() {
    if (stage === 'running') {
      stage = 'finishing'
      finishing = finishInTime()
    }
    await finishing
    stage = 'quitting'
  }

  async function finishInTime() {
    let stopTimer = () => {}
    const late = new Promise<never>((_resolve, reject) => {
      stopTimer = startTimer(limitMs, () => reject(new Error(`Not finished within ${limitMs} ms`)))
    })

    async function finish(task: ShutdownTask) {
      try {
        await Promise.race([Promise.resolve().then(task), late])
      } catch (error) {
        log.error('quit.task_failed', { error: errorMessage(error) })
      }
    }
    const saved = finish(savePage)
    await within(saved, PAGE_FIRST_MS)
    await Promise.all([saved, ...tasks.map(finish)])
    await Promise.all(lastTasks.map(finish))
    stopTimer()
  }

  return {
    /** For the end of a Windows session, which ends the app without a quit unless a window holds it back. */
    holdBack,
    /** Runs the tasks ahead of a quit that can't be held back. That quit then goes through at once. */
    finishTasks,
    /** The tasks have run, so windows may close. */
    isQuitting: () => stage === 'quitting',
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
