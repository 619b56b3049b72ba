/*
 * Runs the live, stop and pause hooks together against a fake bridge, to check how polls, presses
 * and rereads of the call record overrule one another. Each test advances fake time to send a
 * poll, then answers the pending request by hand, so it decides the order in which responses
 * arrive. Rerendering with another record stands for a finished reread.
 */
import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type AnswerOf, type FakeBridge, fakeBridge } from '../../../../../tests/fake-bridge'
import type { CallDetail } from '../../../../bridge/calls/call-record'
import { PRESS_COPY } from './bot-press-outcomes'
import { useBotLive } from './use-bot-live'
import { useBotPause } from './use-bot-pause'
import { useBotStop } from './use-bot-stop'
import { MAX_FAILED_READS } from './watch-bot'

/**
 * Must stay in step with the unexported poll interval in `watch-bot.ts`, since one step of this
 * length has to send one poll.
 */
const POLL_MS = 3_000
const RECORDING = { state: 'recording', stoppable: true, pausable: true, pauseStartedAt: null, lines: [] }
const line = (order: number) => ({ id: String(order), order, speaker: null, startMs: null, text: 'Hello' })

type Operation = 'botLive' | 'pauseBot' | 'stopBot'
let bridge: FakeBridge
/**
 * False means that the reread did not reach the screen, which the watcher counts as a failure once
 * the notetaker is done. `mockClear` forgets the calls but keeps this reply.
 */
const refresh = vi.fn(async () => false)

beforeEach(() => {
  vi.useFakeTimers()
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  bridge = fakeBridge()
  refresh.mockClear()
})
afterEach(() => vi.useRealTimers())

// The replies hold only what the hooks read.
const answer = (operation: Operation, reply: object) =>
  bridge.answer(`calls.${operation}`, reply as AnswerOf<`calls.${Operation}`>)
/**
 * Leaves the request pending until `see` or `answer` replies, so a press can be slipped in
 * between.
 */
const poll = () => act(async () => vi.advanceTimersByTime(POLL_MS))
const see = (live: object) => answer('botLive', { status: 'ok', live: { ...RECORDING, ...live } })

/** The page of a running call. Reads of the call are numbered in the order they start. */
function openRunningCall() {
  const record = (recorderLive: string, more: object = {}) =>
    ({ recorderLive, recorderStoppable: true, recorderPausable: true, ...more }) as CallDetail // What the notetaker needs.
  // Counts the reads begun so far, while the `started` prop is the number of the read that brought
  // the record. Tests move them separately to imitate a read in flight.
  const reads = { started: 1 }
  const page = renderHook(
    ({ dto, started }) => {
      const readOrder = { started, readsStarted: () => reads.started }
      const bot = useBotLive({ callId: 'a', dto, refresh, readOrder })
      const stop = useBotStop({ title: 'Call', callId: 'a', bot, refresh })
      return { bot, stop, pause: useBotPause({ title: 'Call', callId: 'a', bot, stop, refresh }) }
    },
    { initialProps: { dto: record('recording'), started: 1 } },
  )
  return { ...page, record, reads, view: () => page.result.current.bot.view }
}

test('a response older than a press does not undo the press', async () => {
  const { result, rerender, record, reads, view } = openRunningCall()
  await poll()
  act(() => result.current.pause.press('pause'))
  // Read 2 begins during the press, so the press settles at 2: records numbered 1 or 2 are
  // ignored, and 3 is the first to be taken.
  reads.started = 2
  await answer('pauseBot', { status: 'paused', pauseStartedAt: 'noon, to the letter' })
  expect(view()).toMatchObject({ state: 'paused' })

  // The press raised the counter from 0 to 2 after this poll began, so its state is stale and just
  // its line is kept.
  await see({ lines: [line(1)] }) // Started before the press.
  expect(view()).toMatchObject({ state: 'paused' })
  expect(result.current.bot.lines).toHaveLength(1)

  rerender({ dto: record('recording'), started: 2 }) // Read while the press was in flight.
  expect(view()).toMatchObject({ state: 'paused' })
  expect(result.current.pause.notice).toMatchObject({ text: PRESS_COPY.paused })
  rerender({ dto: record('recording'), started: 3 }) // Somebody else has resumed.
  expect(view()).toMatchObject({ state: 'recording' })
  expect(result.current.pause.notice).toBeNull()
})

test('offers no controls once the notetaker has left, whatever later polls say', async () => {
  const { result, view } = openRunningCall()
  act(() => result.current.stop.ask())
  expect(result.current.stop.asking).toBe(true)
  act(() => result.current.stop.confirm())
  await answer('stopBot', { status: 'conflict', reason: 'already_ended' })
  expect(refresh).toHaveBeenCalledTimes(1)
  await poll()
  // This answer on its own would offer both controls; the hold set by the stop response overrides
  // it.
  await see({})
  expect(view()).toMatchObject({ state: 'recording' })
  expect(result.current).toMatchObject({ stop: { shown: false, notice: { text: PRESS_COPY.alreadyEnded } } })
  expect(result.current.pause.mode).toBeNull()
})

test('keeps a stop notice until the notetaker changes state', async () => {
  const { result } = openRunningCall()
  act(() => result.current.stop.confirm())
  await answer('stopBot', { status: 'conflict', reason: 'stopping' })
  expect(result.current.stop).toMatchObject({ shown: false, notice: { text: PRESS_COPY.stopping } })
  await poll()
  // Losing contact replaces the view but not the controls, and `useBotStop` does not count it as a
  // new state.
  await answer('botLive', { status: 'unavailable' })
  expect(result.current.stop.notice).not.toBeNull()
  await poll()
  await see({ state: 'processing', stoppable: false })
  expect(result.current.stop.notice).toBeNull()
})

test('stops polling for good after many failed polls', async () => {
  const { result, rerender, record, view } = openRunningCall()
  for (let failed = 1; failed <= MAX_FAILED_READS; failed += 1) {
    await poll()
    await answer('botLive', { status: 'unavailable' })
    expect(view()).toEqual({ kind: 'unavailable' })
  }
  // Polling has ended, so the record updates just `state`, which drives the transcript; the view
  // stays unavailable and the next tick sends nothing.
  rerender({ dto: record('paused'), started: 2 })
  await poll()
  expect(bridge.requests('calls.botLive')).toHaveLength(MAX_FAILED_READS)
  expect(result.current.bot).toMatchObject({ view: { kind: 'unavailable' }, state: 'paused' })
})

test('keeps the live lines until the call record reports the end', async () => {
  const { result, rerender, record } = openRunningCall()
  // A successful reread keeps the finished poll from counting as a failure.
  refresh.mockResolvedValueOnce(true)
  await poll()
  await see({ state: 'finished', lines: [line(1)] })
  // The view goes at once, but `state` stays at "recording" because the record has not yet
  // reported the end.
  expect(result.current.bot).toMatchObject({ view: null, state: 'recording', lines: [line(1)] })
  // Watching depends on the record, so this is what stops the interval; the request count
  // therefore stays at 1.
  rerender({ dto: record('finished'), started: 2 })
  expect(result.current.bot.state).toBe('finished')
  await poll()
  expect(bridge.requests('calls.botLive')).toHaveLength(1)
})
