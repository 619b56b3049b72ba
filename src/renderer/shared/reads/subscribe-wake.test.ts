/*
 * Checks the shared listener set with events dispatched on `window` and `document`.
 */
import { expect, test } from 'vitest'
import { subscribeWake } from './subscribe-wake'

test('listeners are called on focus and visibility changes until they unsubscribe', () => {
  const heard: string[] = []
  const stopFirst = subscribeWake(() => heard.push('first'))
  const stopSecond = subscribeWake(() => heard.push('second'))
  window.dispatchEvent(new Event('focus'))
  document.dispatchEvent(new Event('visibilitychange'))
  // `splice(0)` also empties the array, so the next check starts from nothing.
  expect(heard.splice(0)).toEqual(['first', 'second', 'first', 'second'])

  stopFirst()
  window.dispatchEvent(new Event('focus'))
  stopSecond()
  window.dispatchEvent(new Event('focus'))
  expect(heard.splice(0)).toEqual(['second'])

  // Unsubscribed at once, which empties the set, so the fourth subscription has to attach the
  // window and document listeners again.
  subscribeWake(() => heard.push('third'))()
  const stopFourth = subscribeWake(() => heard.push('fourth'))
  window.dispatchEvent(new Event('focus'))
  stopFourth()
  expect(heard).toEqual(['fourth'])
})
