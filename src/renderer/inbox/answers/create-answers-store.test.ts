/*
 * Runs the answers store against a fake bridge, without rendering anything. The tests follow a
 * draft from typing through list reads, and check what is handed to the bridge to be held and when
 * `holdsText` would stop a restart.
 */
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { INBOX_HELD_ANSWER_MAX } from '../../../bridge/inbox/inbox-answers'
import { firstInboxData, inboxRowOrder } from '../data/inbox-data'
import { listOf, rowOf } from '../inbox-fixtures'
import { type InboxPageHandle, inboxDataWithAnswers } from './answer-entries'
import { createAnswersStore } from './create-answers-store'

const QUESTION = rowOf('question', 'q1')
const PILL = { shownRead: () => 0, lower: () => undefined, reread: () => undefined }
const PAGE: InboxPageHandle = {
  scope: 'scope',
  isShown: () => true,
  readsStarted: () => 2,
  reloadPending() {},
  pendingChanged() {},
  row: () => QUESTION,
}

test('a question that leaves the list stays while it is being answered', () => {
  const held: object[] = []
  async function holdAnswer(answer: object) {
    held.push(answer)
    return { onDisk: true }
  }
  fakeBridge({ inbox: { answerStates: async () => [], holdAnswer } })
  const store = createAnswersStore(PILL)
  const empty = firstInboxData(listOf([]).page, inboxRowOrder('pending'))
  const shownRows = () => inboxDataWithAnswers(empty, store.entriesWithoutTyping('scope'), PAGE, 2).rows

  store.setOpen('scope', QUESTION, true)
  store.listed(PAGE, empty, 2)
  expect(shownRows()).toEqual([])

  // The read above dropped the entry, since an open box without text keeps no question. It has to
  // be opened again to bring back its row.
  store.setOpen('scope', QUESTION, true)
  store.setDraft('scope', 'q1', 'Both, if Id')
  store.listed(PAGE, empty, 2)
  expect(shownRows()).toEqual([QUESTION])
  expect(store.entries('scope').get('q1')?.draft).toBe('Both, if Id')
  expect(held).toEqual([{ questionId: 'q1', answer: 'Both, if Id' }])

  store.setOpen('scope', QUESTION, false)
  expect(shownRows()).toEqual([])

  // Closed, the question is no longer being written, so this read drops its entry and has the held
  // text cleared with a null answer.
  store.listed(PAGE, empty, 2)
  expect(held.at(-1)).toEqual({ questionId: 'q1', answer: null })
})

test('an answer that an earlier window left is back in its box, and holds up no restart', async () => {
  const held = [{ questionId: 'q1', answer: 'Lot 2 only' }]
  fakeBridge({ inbox: { answerStates: async () => [], heldAnswers: async () => held } })
  const store = createAnswersStore(PILL)
  store.refresh('scope')
  // `refresh` returns no promise, so the test has to wait for the draft to turn up.
  await vi.waitFor(() => expect(store.entries('scope').get('q1')?.draft).toBe('Lot 2 only'))
  expect(store.holdsText()).toBe(false)
})

test('an answer that is too long to be kept holds up a restart, also once another one is kept', async () => {
  fakeBridge({ inbox: { holdAnswer: async () => ({ onDisk: true }) } })
  const store = createAnswersStore(PILL)
  store.setDraft('scope', 'q1', 'a'.repeat(INBOX_HELD_ANSWER_MAX + 1))
  store.setDraft('scope', 'q2', 'Lot 2 only')
  // Lets the bridge's replies arrive. `q2` reports `onDisk: true`, yet `q1` is one character over
  // the limit, was sent as null and still counts as unkept until it is emptied.
  await Promise.resolve()
  expect(store.holdsText()).toBe(true)
  store.setDraft('scope', 'q1', '')
  expect(store.holdsText()).toBe(false)
})
