import type { ChildProcessWithoutNullStreams } from 'node:child_process'
import { createInterface } from 'node:readline'
import { type StartTimer, startTimer } from '../../../bridge/time/start-timer'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import { type HelperCommand, type HelperMessage, readHelperMessage } from './helper-protocol'

/** Generous, because the system checks a program at its first start, and a failure is for the whole run. */
export const READY_TIMEOUT_MS = 10_000
export const RESTART_DELAY_MS = 500
export const QUIT_GRACE_MS = 1_000
const LOGGED_STDERR = 500

export type HelperFailure = 'start-failed' | 'not-ready' | 'exited'
export type HelperEvents = {
  readonly onMessage: (message: HelperMessage) => void
  readonly onFailed: (failure: HelperFailure) => void
  /** A new process is ready, and knows nothing of what the last one was sent. */
  readonly onRestarted: () => void
}
export type NotchHelper = ReturnType<typeof superviseNotchHelper>

type Deps = HelperEvents & {
  readonly spawn: () => ChildProcessWithoutNullStreams
  /** For the whole run. They are never refilled. */
  readonly restarts?: number
  readonly log: Log
  readonly schedule?: StartTimer
}

/** Runs the helper, restarts it when it dies, and gives up for good when it fails. */
export function superviseNotchHelper(deps: Deps) {
  const { spawn, onMessage, onFailed, onRestarted, log, restarts = 0, schedule = startTimer } = deps
  let child: ChildProcessWithoutNullStreams | null = null
  let restartsLeft = restarts
  let isRestarting = false
  /** Failed or stopped. */
  let isOver = false
  let stopped: Promise<void> | null = null
  /** The wait for "ready", or the delay before a restart. */
  let cancelWait = () => {}

  function start() {
    try {
      child = spawn()
    } catch (error) {
      return fail('start-failed', { error: errorMessage(error) })
    }
    log.info('notch_native.started', { pid: child.pid ?? null })
    cancelWait = schedule(READY_TIMEOUT_MS, () => fail('not-ready', { afterMs: READY_TIMEOUT_MS }))
    follow(child)
  }

  function follow(started: ChildProcessWithoutNullStreams) {
    const isCurrent = () => child === started
    started.on('error', (error) => isCurrent() && fail('start-failed', { error: errorMessage(error) }))
    started.on('exit', (code, signal) => isCurrent() && exited(code, signal))
    started.stdin.on('error', (error) => log.warn('notch_native.write_failed', { error: errorMessage(error) }))
    createInterface(started.stdout).on('line', (line) => isCurrent() && receive(line))
    createInterface(started.stderr).on('line', (line) => {
      log.warn('notch_native.helper_output', { text: line.slice(0, LOGGED_STDERR) })
    })
  }

  function receive(line: string) {
    const message = readHelperMessage(line)
    if (!message) return log.warn('notch_native.line_refused', { length: line.length })
    if (message.type === 'ready') cancelWait()
    onMessage(message)
    if (message.type !== 'ready' || !isRestarting) return
    isRestarting = false
    log.info('notch_native.restarted')
    onRestarted()
  }

  function exited(code: number | null, signal: string | null) {
    child = null
    if (restartsLeft === 0) return fail('exited', { code, signal })
    restartsLeft -= 1
    isRestarting = true
    cancelWait()
    log.warn('notch_native.restarting', { code, signal, left: restartsLeft })
    cancelWait = schedule(RESTART_DELAY_MS, start)
  }

  function fail(failure: HelperFailure, context: Readonly<Record<string, unknown>>) {
    if (isOver) return
    log.error('notch_native.failed', { failure, ...context })
    end()?.kill('SIGKILL')
    onFailed(failure)
  }

  /** Gives the running process, from which nothing is heard any more. */
  function end() {
    const running = child
    child = null
    isOver = true
    cancelWait()
    return running
  }

  function send(command: HelperCommand) {
    if (child?.stdin.writable) child.stdin.write(`${JSON.stringify(command)}\n`)
  }

  async function quit() {
    send({ type: 'quit' })
    const running = end()
    if (running?.pid === undefined) return // A process that never started never exits.
    running.stdin.end()
    const cancelKill = schedule(QUIT_GRACE_MS, () => running.kill('SIGKILL'))
    const exit = await new Promise<Record<string, unknown>>((resolve) => {
      running.once('exit', (code, signal) => resolve({ code, signal }))
    })
    cancelKill()
    log.info('notch_native.stopped', exit)
  }

  start()
  return {
    /** Dropped while there is no process. */
    send,
    /** Resolves once the process has gone, so that the app can wait for it. */
    stop() {
      stopped ??= quit()
      return stopped
    },
  }
}
