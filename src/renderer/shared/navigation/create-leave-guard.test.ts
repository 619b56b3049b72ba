/*
 * Drives the guard with moves that note their name in `moves` when they happen, and with checks
 * that answer at once or when the test says so. Each test starts with no moves and a focused
 * button, since the guard marks the focused element as busy while a move waits.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createLeaveGuard } from './create-leave-guard'

let moves: string[]
const go = (place: string) => () => void moves.push(place)
/**
 * Lets promise callbacks run, and the guard's own timer, which was set earlier and without a
 * delay.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 1))

/** A screen whose save stays pending until the test resolves it. */
function saving() {
  // Each check stores a new resolver, so `ends` answers the latest one and does nothing before the
  // first.
  const save: { ends?: (saved: boolean) => void } = {}
  const check = () => new Promise<boolean>((resolve) => Object.assign(save, { ends: resolve }))
  return { check, ends: (saved: boolean) => save.ends?.(saved) }
}

beforeEach(() => {
  moves = []
  document.body.innerHTML = '<button id="pressed"></button><nav id="rest"></nav>'
  document.getElementById('pressed')?.focus()
})
const busy = () => [...document.querySelectorAll('[aria-busy=true]')].map(({ id }) => id)

test('a move happens at once, is refused, or waits for a save', async () => {
  const guard = createLeaveGuard()
  guard.attempt(go('free'))
  const stop = guard.register(() => false)
  guard.attempt(go('held'))
  stop()
  expect(moves).toEqual(['free'])

  const screen = saving()
  guard.register(screen.check)
  guard.attempt(go('saved'))
  expect(busy()).toEqual(['pressed'])
  screen.ends(true)
  await settle()
  guard.attempt(go('not saved'))
  screen.ends(false)
  await settle()
  expect(moves).toEqual(['free', 'saved'])
  expect(busy()).toEqual([])
})

test('every screen starts saving, even when another refuses', () => {
  const guard = createLeaveGuard()
  const save = vi.fn(async () => true)
  guard.register(() => false)
  guard.register(save)
  // The refusal comes back at once, without waiting for the save that has begun.
  expect(guard.saveFirst()).toBe(false)
  expect(save).toHaveBeenCalledOnce()
})

test('a second move wins over one that still waits', async () => {
  const guard = createLeaveGuard()
  const first = saving()
  const stop = guard.register(first.check)
  guard.attempt(go('first'))
  // Without this, the second move would wait for the same screen instead of happening at once.
  stop()
  guard.attempt(go('second'))
  first.ends(true)
  await settle()
  expect(moves).toEqual(['second'])
})

test('a move that waits ends at once when the person stays', async () => {
  const guard = createLeaveGuard()
  const screen = saving()
  guard.register(screen.check)
  // Kept in a variable because `waitsFor` compares functions by identity, and `go` makes a new one
  // on each call.
  const on = go('on')
  guard.attempt(on)
  expect(guard.waitsFor(on)).toBe(true)
  guard.stay()
  expect([guard.waitsFor(on), busy()]).toEqual([false, []])
  screen.ends(true)
  await settle()
  expect(moves).toEqual([])
})

test('the fallback element is marked busy when the pressed control has unmounted', async () => {
  const guard = createLeaveGuard()
  const screen = saving()
  guard.register(screen.check)
  guard.attempt(go('on'), () => document.getElementById('rest'))
  // The button goes after it was marked but before the guard's timer runs, which then finds it
  // detached and asks for the fallback.
  document.getElementById('pressed')?.remove()
  await settle()
  expect(busy()).toEqual(['rest'])
  screen.ends(true)
  await settle()
  expect(busy()).toEqual([])
})

test('a text keeps the focus while its screen is being saved, and is written on if that fails', async () => {
  const guard = createLeaveGuard()
  const screen = saving()
  guard.register(screen.check)
  const text = document.body.appendChild(document.createElement('textarea'))
  text.focus()
  guard.attempt(go('on'))
  expect(document.activeElement).toBe(text)
  screen.ends(false)
  await settle()
  expect([document.activeElement, moves]).toEqual([text, []])
})
