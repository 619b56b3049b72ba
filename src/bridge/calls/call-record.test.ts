/*
 * Tests the lenient and the strict sides of the call schemas: what is dropped, what still fails,
 * and how large a list or text may be.
 */
import { expect, test } from 'vitest'
import { callDetail, transcriptRow } from './call-record'

/**
 * Single field schemas are taken from the shape, so that no test has to build a whole call.
 */
const { structuredItems, sectionStatuses } = callDetail.shape

test("a call's items in other sections are left out, and those in known ones are still checked", () => {
  const todo = { section: 'actionItems', text: 'Order seats', dueDate: null, anchor: { startMs: 5 } }
  const read = { ...todo, ownerName: null, anchor: { speaker: null, startMs: 5, timestampLabel: null } }
  expect(structuredItems.parse([{ section: 'risks', text: 7 }, todo])).toEqual([read])
  expect(structuredItems.safeParse([{ section: 'blockers', text: 7 }]).success).toBe(false)
  expect(structuredItems.safeParse([{ text: 'Order seats' }]).success).toBe(false)
})

test('a line may start before the recording, or hold a whole call', () => {
  const early = { index: 0, startMs: -1_500, timestampLabel: null, speaker: null, text: 'Is it recording?' }
  const whole = { ...early, startMs: null, text: 'A long talk. '.repeat(11_000) }
  expect(transcriptRow.array().parse([early, whole])).toEqual([early, whole])
})

test("the states of a call's other sections are left out, and still count towards the limit", () => {
  const other = { section: 'risks', status: 'brewing' }
  const blockers = { section: 'blockers', status: 'ok', flags: [] }
  expect(sectionStatuses.parse([...Array(19).fill(other), blockers])).toEqual([blockers])
  expect(sectionStatuses.safeParse(Array(21).fill(other)).success).toBe(false)
})
