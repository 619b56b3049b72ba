/*
 * Checks that a clamp by the browser is told apart from scrolling by the person.
 */
import { expect, test } from 'vitest'
import { clampedByLayout } from './clamped-by-layout'

/**
 * The end is at 1500 − 500 = 1000. At a height of 800 it moves to 700, so 900 no longer exists.
 */
const own = { scrollTop: 900, scrollHeight: 1500, clientHeight: 500 }

test.each([
  { name: 'the window grew, and the place is gone', scrollTop: 700, clientHeight: 800, clamped: true },
  {
    name: 'the window grew, and the person scrolled away from the end',
    scrollTop: 400,
    clientHeight: 800,
    clamped: false,
  },
  { name: 'the window grew a little, and the place is still there', scrollTop: 950, clientHeight: 550, clamped: false },
  { name: 'the person scrolled to the end', scrollTop: 1000, clientHeight: 500, clamped: false },
])('$name', ({ scrollTop, clientHeight, clamped }) => {
  expect(clampedByLayout({ ...own, scrollTop, clientHeight }, own)).toBe(clamped)
})
