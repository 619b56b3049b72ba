/*
 * Checks that `changeDraft` keeps words for a chat that is no longer on the desk.
 */
import { expect, test } from 'vitest'
import { changeDraft, EMPTY_DESK } from './chat-desk'
import { EMPTY_CHAT } from './open-chat'

test('words that were dictated into a chat whose thread is gone wait in a chat that loads nothing', () => {
  const saved = { status: 'closed', reason: 'not-found' } as const
  // The workspace sends the words to `closed` and not to `carry`. Without a thread there is no
  // history to load, so `saved` turns null.
  const seen = { ...EMPTY_CHAT, workspace: { id: 'tidewell', name: 'Tidewell' }, saved }
  const { closed } = changeDraft(EMPTY_DESK, 'left', () => 'Hello', seen)
  expect(closed).toMatchObject([{ chat: { draft: 'Hello', saved: null } }])
})
