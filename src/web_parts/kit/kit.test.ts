/*
 * Checks small shared pieces of the kit that other parts rely on: agent portraits, the quiet
 * look's default, rounding and the shared minute clock.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { getAgentAvatarSrc } from './faces/agent-avatars'
import { roundCents, roundRatio } from './rounding'
import { useMinuteClock } from './use-minute-clock'
import { useQuietScreen } from './web-part-root'

test.each([
  [{ id: 'ab', slug: 'research-agent' }, './agent-avatars/model-2.png'],
  [{ id: '', slug: 'research-agent', name: 'ab' }, './agent-avatars/model-4.png'],
  [{}, './agent-avatars/model-1.png'],
  [{ id: 'ab', customAvatarUrl: 'own.png' }, 'own.png'],
])('gives the agent %j the portrait that the web app gives it', (agent, src) => {
  // The expected files are fixed, so a change in how a portrait is derived from an agent's fields
  // shows up here.
  expect(getAgentAvatarSrc(agent)).toBe(src)
})

test('a part may ask for the quiet look outside any provider, and is told no', () => {
  expect(renderHook(useQuietScreen).result.current).toBe(false)
})

test('rounds halves towards positive infinity', () => {
  // 2.675 * 100 gives slightly less than 267.5 in floating point, so a bare `Math.round` would end
  // at 2.67. The negative half goes up, to -0.02 and not -0.03.
  expect([roundCents(2.675), roundCents(-0.025), roundRatio(0.123456)]).toEqual([2.68, -0.02, 0.1235])
})

test('the minute clock ticks for all its readers, and stops after the last', () => {
  vi.useFakeTimers({ now: 0 })
  onTestFinished(() => void vi.useRealTimers())
  const first = renderHook(useMinuteClock)
  const second = renderHook(useMinuteClock)
  // The first reader leaves early, to show that this doesn't stop the clock for the second.
  first.unmount()
  act(() => void vi.advanceTimersByTime(60_000))
  expect(second.result.current).toBe(60_000)
  second.unmount()
  // A timer left behind here would go on ticking with nobody reading it.
  expect(vi.getTimerCount()).toBe(0)
})
