/*
 * Tests of the state saver against a fake server, with fake timers for the quiet time.
 * `saverWithServer` leaves each request open until `answer` resolves it, so a test decides what is
 * in flight when the next state comes. The states sent are read back from the request bodies, and
 * `outcomes` keeps the saver's reports in order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { WIDGET_STATE_MAX_BYTES } from '../../../bridge/cortex/cortex-widget'
import { sendNow } from '../../../renderer/shared/unsent/unsent-work'
import { createStateSaver, stateSavesSettled } from './create-state-saver'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function saverWithServer() {
  const requests: (RequestInit & { resolve: (response: Response) => void })[] = []
  const outcomes: string[] = []
  const saver = createStateSaver({
    send: (init) => new Promise((resolve) => requests.push({ ...init, resolve })),
    onOutcome: (outcome) => outcomes.push(outcome),
  })
  return {
    saver,
    requests,
    outcomes,
    sent: () => requests.map(({ body }) => JSON.parse(String(body)).state),
    /** Hands over the states, and waits for the quiet time. */
    async take(...states: unknown[]) {
      for (const state of states) saver.take(state)
      await vi.runAllTimersAsync()
    },
    async answer(index: number, status = 204) {
      requests[index]?.resolve(new Response(null, { status }))
      // Zero milliseconds let the promises run on, so the saver has dealt with the answer, but no
      // quiet timer runs out.
      await vi.advanceTimersByTimeAsync(0)
    },
  }
}

test('a burst is one save, and what comes meanwhile follows as soon as that has ended', async () => {
  const { saver, take, answer, sent, outcomes } = saverWithServer()
  await take(1, 2, 3)
  // The quiet time of 4 ends while 3 is in flight, so 4 stays pending and 5 replaces it. The
  // answer then sends 5 without a wait for its own timer.
  await take(4)
  saver.take(5)
  expect(sent()).toEqual([3])
  await answer(0, 500)
  expect(sent()).toEqual([3, 5])
  await answer(1, 413)
  await take(6)
  await answer(2)
  expect(outcomes).toEqual(['failed', 'too_large', 'saved'])
})

test('a state is measured in bytes, and one that is too large or no JSON is not sent', async () => {
  const { take, answer, sent, outcomes } = saverWithServer()
  // Each é takes two bytes and the JSON quotes take two more, so this just fits, and one more
  // letter is a byte too many.
  const largest = 'é'.repeat((WIDGET_STATE_MAX_BYTES - 2) / 2)
  for (const state of [`${largest}e`, 1n, largest]) await take(state)
  await answer(0)
  expect(sent()).toEqual([largest])
  expect(outcomes).toEqual(['too_large', 'failed', 'saved'])
})

test('when the block goes, the last state follows the older save, and a new frame or workspace waits for both', async () => {
  const { saver, take, answer, sent } = saverWithServer()
  await take('older')
  saver.take('last')
  saver.stop()
  const onSettled = vi.fn()
  // `stop` has already tracked the exit save, so both promises include it, though its request
  // waits for the older one.
  for (const settled of [stateSavesSettled, sendNow]) void settled().then(onSettled)
  expect(sent()).toEqual(['older'])
  await answer(0)
  expect(sent()).toEqual(['older', 'last'])
  expect(onSettled).not.toHaveBeenCalled()
  await answer(1)
  expect(onSettled).toHaveBeenCalledTimes(2)
})

test('when the page goes, a waiting state is sent at once', async () => {
  const { saver, take, requests } = saverWithServer()
  await take('older')
  // Nothing is waiting yet, so the save in flight is left alone. The second call has a state to
  // send and aborts it.
  saver.onPageHide()
  expect(requests[0]?.signal?.aborted).toBe(false)
  saver.take('last')
  saver.onPageHide()
  expect(requests).toMatchObject([{ signal: { aborted: true } }, { body: '{"state":"last"}', keepalive: true }])
})
