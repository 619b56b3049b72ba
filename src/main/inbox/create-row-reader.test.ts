/*
 * Checks the row reader through its public methods, with a log whose warnings are recorded and
 * links marked by a `web:` prefix. The cases cover its three answers to odd input: a fallback
 * value, a logged skip and a throw.
 */
import { expect, test, vi } from 'vitest'
import { createRowReader } from './create-row-reader'
import { UnreadableInbox } from './inbox-requests'

/**
 * Has no `detail` on purpose: used alone it's a misfit, so the table below adds a pending one.
 */
const DECISION = { kind: 'decision', id: 'a1', title: 'Do it', createdAt: '', isUrgent: false, canDecide: true }

function setUp() {
  const warn = vi.fn()
  return { warn, reader: createRowReader({ debug() {}, info() {}, warn, error() {} }, (path) => `web:${path}`) }
}

test.each([
  [{}, { canDecide: true, cannotDecideReason: null, webLink: 'web:/inbox/actions/a1' }],
  [{ cannotDecideReason: 'needs_input' }, { canDecide: false, cannotDecideReason: 'needs_input' }],
  [{ cannotDecideReason: 'new_reason' }, { canDecide: false, cannotDecideReason: 'unknown' }],
  [{ detail: { status: 'new_status' } }, { status: 'completed' }],
  [{ id: '../settings' }, { webLink: null }],
  [{ projectId: 'p1' }, { project: null }],
  [{ assignee: { name: null } }, { assignee: { name: 'Unnamed member' } }],
  [{ details: { send: 7 } }, { details: null }],
  [
    { kind: 'question', detail: { threadId: 'a&b' } },
    { canDecide: false, cannotDecideReason: 'unknown', webLink: 'web:/chat?thread=a%26b' },
  ],
])('reads an item with %j', (fields, expected) => {
  // The case's fields are spread last, so a `detail` in the case replaces the pending one whole.
  const [item] = setUp().reader.items([{ ...DECISION, detail: { status: 'pending' }, ...fields }])
  expect(item?.row).toMatchObject(expected)
})

test('skips unknown kinds without logging free text, and throws on a misfit', () => {
  const { reader, warn } = setUp()
  expect(reader.items([{ kind: 'Dear Sunniva, the fee is' }])).toEqual([])
  expect(warn).toHaveBeenCalledWith('inbox.unknown_item_kind', { kind: '<unreadable>' })
  // The kind is known but `detail` is missing, so the reader throws instead of skipping.
  expect(() => reader.items([DECISION])).toThrow(UnreadableInbox)
})

test('keeps the first project of each id, and only real start days', () => {
  const { reader, warn } = setUp()
  const projects = reader.projects([
    { id: 'p1', name: 'First', startDate: '2024-02-29T00:00:00Z' },
    { id: 'p1', name: 'Second' },
    { id: 'p2', name: 'Third', startDate: '2023-02-30' },
  ])
  expect(projects.map(({ name, since }) => [name, since])).toEqual([
    ['First', '2024-02-29'],
    ['Third', null],
  ])
  // Three entries minus two kept gives 1: the duplicate counts as dropped, while the project with
  // an impossible day is kept without it.
  expect(warn).toHaveBeenCalledWith('inbox.projects_unreadable', { dropped: 1 })
})
