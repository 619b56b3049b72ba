/*
 * Checks that stores are built late, once per platform, and never in a circle.
 */
import { expect, test, vi } from 'vitest'
import { createPlatformState, defineStore, type PlatformState } from './state'

const createState = () => createPlatformState({ now: Date.now, backendUrl: '', apiUrl: '', folder: '', options: {} })

test('a store is built on first use, once per platform', () => {
  const build = vi.fn((): string[] => [])
  const notes = defineStore(build)
  const state = createState()
  expect(build).not.toHaveBeenCalled()

  notes(state).push('first')
  // The copied state still holds the same `stores` map, so it finds the same list.
  expect(notes({ ...state })).toEqual(['first'])
  expect(notes(createState())).toEqual([])
})

test('stores that are built from each other fail with a clear message', () => {
  // The written type is needed: two stores that refer to each other can't have theirs inferred.
  const tasks: (state: PlatformState) => unknown = defineStore((state) => inbox(state))
  const inbox = defineStore((state) => tasks(state))
  expect(() => tasks(createState())).toThrow('read each other')
})
