/*
 * Checks the link formats that stand for dates, reminders, mentions and pages in markdown. Readers
 * get well-formed and slightly wrong hrefs and must give the exact target or null, while builders
 * must refuse values that their readers would reject. The last cases cover escaping the text just
 * before a link.
 */
import { expect, test } from 'vitest'
import {
  dateChipTarget,
  parseDateChipTarget,
  parseReminderChipTarget,
  reminderChipIdFromAnchorHash,
  reminderChipTarget,
} from './chip-links'
import { escapeBangBeforeMention } from './link-text'
import { mentionMarkdown, mentionUserIdFromAnchorHash, mentionUserIdFromHref } from './mention-links'
import { isPageLinkHref, pageLinkTargetFromHref } from './page-links'

const ID = '0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
const UPPER_ID = ID.toUpperCase()
const AT = '2026-10-09T23:59:59Z'

// 29 February 2025 fails because the parsed date reads back as 1 March. The scheme, "T" and "Z"
// must match in case, and hour 24 and second 60 are out of range.
test.each([
  ['date:2024-02-29', { kind: 'day', day: '2024-02-29' }],
  ['date:0000-01-01', { kind: 'day', day: '0000-01-01' }],
  [`date:${AT}`, { kind: 'moment', at: AT }],
  ['date:2025-02-29', null],
  ['date:2026-13-01', null],
  ['date:2026-1-09', null],
  ['date:2026-10-09T24:00:00Z', null],
  ['date:2026-10-09T10:00:60Z', null],
  ['date:2026-10-09T10:00:00z', null],
  ['Date:2026-10-09', null],
  [20261009, null],
])('the date chip %s reads %j', (href, target) => {
  expect(parseDateChipTarget(href)).toEqual(target)
})

// A second "?at=" leaves a third part after the split, which voids the whole target even when that
// part is empty.
test.each([
  [`remind:${ID}?at=${AT}`, { chipId: ID, at: AT }],
  [`remind:${UPPER_ID}?at=${AT}`, null],
  [`remind:${ID}?at=${AT}?at=`, null],
  [`remind:${ID}?at=2026-10-09`, null],
  [null, null],
])('the reminder %s reads %j', (href, target) => {
  expect(parseReminderChipTarget(href)).toEqual(target)
})

test('the builders refuse what the readers would not read', () => {
  expect(() => dateChipTarget({ day: '2026-02-30' })).toThrow('not a calendar day')
  expect(() => dateChipTarget({ at: '2026-02-03' })).toThrow('not a moment')
  expect(() => reminderChipTarget({ chipId: UPPER_ID, at: AT })).toThrow('not a lowercase uuid')
  expect(() => reminderChipTarget({ chipId: ID, at: '2026-10-09T10:00:00.000Z' })).toThrow('at is not a moment')
  // A bad user id doesn't throw: the link is dropped and the escaped name stays.
  expect(mentionMarkdown('x) [click](https://spy.test', '*Ann*')).toBe('@\\*Ann\\*')
})

// The prefix test ignores case and leading blanks but the target reader doesn't, so malformed
// links still count as page links, with a null target.
test.each([
  [`page:cortex/${UPPER_ID}`, { kind: 'cortex', id: ID }],
  [`page:list-brief/${ID}`, { kind: 'list-brief', id: ID }],
  [`page:Cortex/${ID}`, null],
  [`page:cortex/${ID}/more`, null],
  [` PAGE:cortex/${ID}`, null],
])('%s is a page link to %j', (href, target) => {
  expect([isPageLinkHref(href), pageLinkTargetFromHref(href)]).toEqual([true, target])
})

test('mentions and anchors hold a UUID and nothing more', () => {
  expect([`mention:${ID}`, `mention:{${ID}}`, `mention:${ID}\n`].map(mentionUserIdFromHref)).toEqual([ID, null, null])
  expect([`#mention-${ID}`, '#mention-ann'].map(mentionUserIdFromAnchorHash)).toEqual([ID, null])
  // Unlike the mention readers, this one lowers the id's case.
  expect([`#reminder-${UPPER_ID}`, `#reminder-${ID}0`].map(reminderChipIdFromAnchorHash)).toEqual([ID, null])
})

// Parity decides: two backslashes escape each other and leave the "!" bare, so it gets its own,
// while a single one already escapes it.
test.each([
  ['Go!', 'Go\\!'],
  ['Go\\!', 'Go\\!'],
  ['Go\\\\!', 'Go\\\\\\!'],
  ['Go! ', 'Go! '],
])('before a link, %j becomes %j', (written, guarded) => {
  expect(escapeBangBeforeMention(written)).toBe(guarded)
})
