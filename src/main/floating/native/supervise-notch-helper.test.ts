/*
 * Runs the supervisor against a real child process and checks how it restarts, gives up and stops.
 * Timers do not run by themselves: setUp keeps them in a map, and a test fires one by its delay.
 * Messages, failures and restarts all land in one list, `heard`, so a test can assert their order
 * as well as their number.
 */
import { spawn } from 'node:child_process'
import { expect, onTestFinished, test, vi } from 'vitest'
import { controlHelper, isRunning } from '../../../../stand_in/notch_helper/control-helper'
import { fakeLog } from '../../../../tests/fake-system'
import { QUIT_GRACE_MS, READY_TIMEOUT_MS, RESTART_DELAY_MS, superviseNotchHelper } from './supervise-notch-helper'

/**
 * Polls until the value is truthy, so a length works as a condition: 0 and undefined both keep it
 * waiting.
 */
const until = (isTrue: () => unknown) => vi.waitUntil(isTrue, { timeout: 20_000, interval: 10 })

/** A real child process, with timers that run only when the test says so. */
async function setUp(fault?: Parameters<typeof controlHelper>[0], executable?: string) {
  const control = await controlHelper(fault)
  onTestFinished(control.stop)
  const timers = new Map<number, () => void>()
  const heard: string[] = []
  const log = fakeLog()
  const helper = superviseNotchHelper({
    spawn: () => spawn(executable ?? control.executable, { env: { ...process.env, ...control.env } }),
    onMessage: ({ type }) => heard.push(type),
    onFailed: (failure) => heard.push(failure),
    onRestarted: () => heard.push('restarted'),
    restarts: 1,
    log,
    schedule(ms, run) {
      // Keyed by delay, which works because the supervisor's three delays differ. Two timers of
      // equal length would overwrite each other.
      timers.set(ms, run)
      return () => void timers.delete(ms)
    },
  })
  // Waits for the timer to be set first, since the restart delay exists only after the child's
  // exit has been noticed.
  const runTimer = async (ms: number) => (await vi.waitUntil(() => timers.get(ms), { timeout: 20_000 }))()
  const started = async (count: number) => (await vi.waitUntil(() => control.runs[count - 1], { timeout: 20_000 })).pid
  return { helper, control, heard, log, timers, runTimer, started }
}

test('ignores nonsense, restarts a helper that dies, and fails when no restart is left', async () => {
  const { control, heard, log, runTimer, started } = await setUp()
  await started(1)
  // One line that is not JSON, one message without its `action` field, and valid JSON that is no
  // object. Each is logged and dropped without ending the helper.
  for (const nonsense of ['no JSON', '{"type":"action"}', 'null']) control.write(nonsense)
  control.say({ type: 'action', action: 'pause' })
  await until(() => heard.includes('action'))
  expect(log.events.filter((event) => event === 'notch_native.line_refused')).toHaveLength(3)

  control.die()
  await runTimer(RESTART_DELAY_MS)
  await started(2)
  await until(() => heard.includes('restarted'))
  // The single restart is spent, so this second death is final.
  control.die()
  await until(() => heard.includes('exited'))
  // The second 'ready' comes before 'restarted' because the message is passed on before the
  // restart is announced.
  expect(heard).toEqual(['ready', 'action', 'ready', 'restarted', 'exited'])
}, 60_000)

test('kills a helper that never gets ready', async () => {
  const { heard, runTimer, started } = await setUp('silent')
  const pid = await started(1)
  await runTimer(READY_TIMEOUT_MS)
  await until(() => !isRunning(pid))
  // The kill adds no 'exited', because the supervisor lets go of the child before killing it.
  expect(heard).toEqual(['not-ready'])
}, 60_000)

test('a helper that ignores "quit" is killed, and stopping waits for that', async () => {
  const { helper, control, timers, runTimer, started } = await setUp('ignores-quit')
  const pid = await started(1)
  const stopped = helper.stop()
  // The command must have arrived before the kill timer is run, or the process could die without
  // reading it.
  await until(() => control.runs[0]?.commands.length)
  expect(control.runs[0]?.commands).toEqual([{ type: 'quit' }])
  await runTimer(QUIT_GRACE_MS)
  await stopped
  expect(isRunning(pid)).toBe(false)
  // Stopping has to cancel both the wait for "ready" and the kill timer.
  expect(timers.size).toBe(0)
}, 60_000)

test('a program that cannot be started fails once, and does not hold up the quit', async () => {
  // Node reports a missing program through an 'error' event, not by throwing from spawn.
  const { helper, heard } = await setUp(undefined, '/no/such/helper')
  await until(() => heard.length)
  await helper.stop()
  expect(heard).toEqual(['start-failed'])
})
