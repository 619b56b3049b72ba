/*
 * Checks when `settleWrite` reads a thing again after a write, and when the answer already settles
 * it.
 */
import { expect, test, vi } from 'vitest'
import { refusedRequest } from '../../../bridge/refused-request'
import { settleWrite } from './settle'

test('only a change that may have been made is read again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const readAgain = vi.fn(async () => 'done' as const)
  const outcomeOf = (call: Promise<{ readonly status: string }>) => settleWrite('saved', call, { readAgain })
  const { message } = refusedRequest('calls', 409, 'locked')
  // A refusal arrives wrapped in Electron's own message, and must still be recognized.
  const acrossTheBridge = new Error(`Error invoking remote method 'calls.setTag': Error: ${message}`)
  expect(await outcomeOf(Promise.reject(acrossTheBridge))).toMatchObject({ found: 'not-done' })
  expect(await outcomeOf(Promise.resolve({ status: 'unavailable' }))).toEqual({ status: 'unavailable' })
  expect(readAgain).not.toHaveBeenCalled()
  // This error isn't a refusal, so the change may have been made, and the read decides.
  expect(await outcomeOf(Promise.reject(new Error('unreadable')))).toMatchObject({ found: 'done' })
})
