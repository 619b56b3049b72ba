/*
 * Drives the chat's own functions through several sends and catch-up reads, and checks after each
 * read how many rows and which turns show.
 */
import { expect, test } from 'vitest'
import type { AskRow } from '../../../bridge/answers/ask-row'
import type { ChatStart } from '../../../bridge/chat/chat-answers'
import { addPiece, addTurn, EMPTY_CHAT, type OpenChat, startAnswered } from './open-chat'
import { endedTurnIds, threadCaughtUp } from './saved-history'

function send(chat: OpenChat, message: string, answer: ChatStart): OpenChat {
  // Both sends of "Lost" hold different File objects, so the repeat has to be recognised by name
  // and size.
  const file = new File(['seat,seconds'], 'plan.csv') // Picked again each time.
  const files = [{ id: 'plan', file, mimeType: 'text/csv', failed: false }]
  const sent = { requestId: crypto.randomUUID(), message, card: null, files, handoff: null }
  return startAnswered(addTurn(chat, sent), sent.requestId, answer)
}

test('a stopped message that never arrived stays until it is sent again, and one that arrived shows once', () => {
  let chat: OpenChat = { ...EMPTY_CHAT, threadId: 't' }
  for (const message of ['Arrived', 'Lost']) chat = send(chat, message, { status: 'cancelled', created: null })
  const saved = ['Arrived']
  const shown = ['First', 'Second', 'Lost'].map((message) => {
    chat = send(chat, message, { status: 'streaming', threadId: 't', webLink: null })
    const requestId = chat.turns.at(-1)?.requestId ?? ''
    // A finished turn counts as saved in full even though the rows below hold no answers.
    chat = addPiece(chat, { requestId, seq: 0, piece: { kind: 'ended', reason: 'finished' } })
    saved.push(message)
    const rows = saved.map((text): AskRow => ({ kind: 'question', id: text, text, createdAt: '', unanswered: false }))
    const read = { threadId: 't', listedAt: null, drop: endedTurnIds(chat) }
    chat = threadCaughtUp(chat, read, { status: 'ok', threadId: 't', webLink: null, title: null, rows })
    return [chat.saved?.status === 'ready' && chat.saved.rows.length, ...chat.turns.map((turn) => turn.message)]
  })
  // The first read drops "Arrived", which has a row, and keeps "Lost", which has none. The third
  // finds "Lost" sent again, so the old turn goes too and four rows remain.
  expect(shown).toEqual([[2, 'Lost'], [3, 'Lost'], [4]])
})
