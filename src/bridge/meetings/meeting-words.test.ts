import { expect, test } from 'vitest'
import { cardBadge, guestsLine } from './meeting-card'
import { meetingLength, startsIn, startsWhen, startsWhenShort } from './meeting-times'

const START = '2026-03-07T10:00:00Z'

test.each([
  [-3580, null, 'Starts in 60 minutes', 'In 60 min'],
  [-90, 'in 2 min', 'Starts in 2 minutes', 'In 2 min'],
  [-89, 'in 1 min', 'Starts in 1 minute', 'In 1 min'],
  [-20, 'in 1 min', 'Starts in 1 minute', 'In 1 min'],
  [0, 'Starting now', 'Starting now', 'Starting now'],
  [59, 'Starting now', 'Starting now', 'Starting now'],
  [60, 'Started 1 min ago', 'Started 1 minute ago', 'Started 1 min ago'],
])('%i seconds after the start', (seconds, ...expected) => {
  const now = Date.parse(START) + seconds * 1000
  expect([startsWhenShort(START, now), startsWhen(START, now), cardBadge('soon', START, now)]).toEqual(expected)
})

test.each([
  [0, 'Starting now', null],
  [45, 'in 45 min', '45 min'],
  [59.7, 'in 1 h', '1 h'],
  [90, 'in 1 h 30 min', '1 h 30 min'],
])('%d minutes, as a wait and as a length', (minutes, ...expected) => {
  const end = new Date(Date.parse(START) + minutes * 60_000).toISOString()
  expect([startsIn(end, Date.parse(START)), meetingLength(START, end)]).toEqual(expected)
})

test.each([
  [[], null],
  [[' '], '1 guest'],
  [[null, null], '2 guests'],
  [['Noor Haddad', 'Idris Okonjo'], 'Noor and Idris'],
  [[null, ' Noor Haddad'], 'Noor and 1 more'],
  [['Noor', 'Idris', 'Aiko'], 'Noor, Idris and 1 more'],
])('the guests %j', (names, line) => {
  expect(guestsLine(names)).toBe(line)
})
