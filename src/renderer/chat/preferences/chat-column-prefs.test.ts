/*
 * Checks how stored column preferences are parsed, which section names are allowed, and how
 * threads become read and unread. The cases build on the record that parsing null gives.
 */
import { expect, test } from 'vitest'
import { canMakeSection, parsePrefs } from './chat-column-prefs'
import { markRead, markUnread, unreadOf } from './read-marks'

const EMPTY = parsePrefs(null)
/**
 * Months count from 0, so `at(1)` is midnight UTC on 1 March 2026.
 */
const at = (day: number) => new Date(Date.UTC(2026, 2, day)).toISOString()

test('each malformed field is dropped by itself', () => {
  // "Pinned" and "client:1" can't name a section, and " untidy " isn't tidied. As a place,
  // "client:1" is valid, while "Gone" names no section that was kept.
  const stored = {
    pins: ['a', 7],
    sections: ['Later', 'Pinned', ' untidy ', 'client:1'],
    placed: { a: 'Later', b: 'Pinned', c: 'client:1', d: 'Gone' },
    collapsed: 'Chats',
    seen: { a: at(1), b: 'never' },
    since: 5,
  }
  expect(parsePrefs(stored)).toEqual({
    ...EMPTY,
    pins: ['a'],
    sections: ['Later'],
    placed: { a: 'Later', c: 'client:1' },
    seen: { a: at(1) },
  })
})

test.each([
  ['  Next   week ', true],
  ['harbour hall', false],
  ['pinned', false],
  ['Agents', false],
  ['client:2', false],
  ['   ', false],
])('the section name "%s" is allowed: %s', (name, isAllowed) => {
  expect(canMakeSection(EMPTY, name, ['Chats', 'Harbour Hall'])).toBe(isAllowed)
})

test('a thread is unread when it has moved on since the first use or the last read, or by hand', () => {
  const prefs = { ...EMPTY, since: at(5) }
  const thread = (day: number) => ({ threadId: 't', lastMessageAt: at(day) })
  const read = markRead(prefs, thread(7))
  expect([4, 6].map((day) => unreadOf(prefs, thread(day)))).toEqual([false, true])
  expect([7, 8].map((day) => unreadOf(read, thread(day)))).toEqual([false, true])
  // `toBe` asks for the same object: an earlier time must not move the mark back or make a new
  // record.
  expect(markRead(read, thread(6))).toBe(read)
  expect(unreadOf(markUnread(read, 't'), thread(7))).toBe(true)
  expect(unreadOf(markRead(markUnread(read, 't'), thread(7)), thread(7))).toBe(false)
})

test('only the 500 threads that were read last are remembered', () => {
  const ids = Array.from({ length: 501 }, (_, index) => `thread ${index}`)
  const { seen } = ids.reduce((prefs, threadId) => markRead(prefs, { threadId, lastMessageAt: at(1) }), EMPTY)
  // Each of the 501 reads adds an entry at the end, so the one that drops out is "thread 0".
  expect(Object.keys(seen)).toEqual(ids.slice(1))
})
