/*
 * Checks that changes made to the listeners during an event count at once for removals, but only
 * from the next event for additions.
 */
import { expect, test } from 'vitest'
import { createListeners } from './create-listeners'

test('a listener that is added or removed during an event does not hear it', () => {
  const listeners = createListeners<string>()
  const heard: string[] = []
  const stopFirst = listeners.add(() => {
    stopFirst()
    stopSecond()
    listeners.add((value) => heard.push(`added: ${value}`))
  })
  const stopSecond = listeners.add((value) => heard.push(`removed: ${value}`))

  listeners.notify('one')
  listeners.notify('two')
  expect(heard).toEqual(['added: two'])
})
