/*
 * Checks that a registry keeps one store per factory function, clears it on a workspace change,
 * and shares nothing with a second registry.
 */
import { expect, test } from 'vitest'
import { createKeptRegistry } from './create-kept-registry'
import { createKeptSlot } from './create-kept-slot'

/**
 * Defined once, because the registry looks a store up by the identity of this function.
 */
const lastList = () => createKeptSlot<string>()

test('a factory always gets the same store, and a workspace change empties it', () => {
  const registry = createKeptRegistry()
  registry.keepOnly('a')
  registry.of(lastList).keep('a', 'page 2')
  expect(registry.of(lastList).read('a')).toBe('page 2')
  registry.keepOnly('b')
  expect(registry.of(lastList).read('a')).toBeUndefined()
  expect(createKeptRegistry().of(lastList)).not.toBe(registry.of(lastList))
})
