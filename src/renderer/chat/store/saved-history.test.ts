import { expect, test } from 'vitest'
import type { AskRow } from '../../../bridge/answers/ask-row'
import type { ChatStart } from '../../../bridge/chat/chat-answers'
import { addPiece, addTurn, EMPTY_CHAT, type OpenChat, startAnswered } from './open-chat'
import { endedTurnIds, threadCaughtUp } from './saved-history'

function send(chat: OpenChat, message: string, answer: ChatStart): OpenChat {
  const sent = { requestId: message, message, card: null, files: [], handoff: null }
  return startAnswered(addTurn(chat, sent), message, answer)
}

test('a stopped message that never arrived stays for one answer more, and one that arrived shows once', () => {
  let chat: OpenChat = { ...EMPTY_CHAT, threadId: 't' }
  for (const message of ['Arrived', 'Lost']) chat = send(chat, message, { status: 'cancelled', created: null })
  const saved = ['Arrived']
  const shown = ['First', 'Second'].map((message) => {
    chat = send(chat, message, { status: 'streaming', threadId: 't', webLink: null })
    chat = addPiece(chat, { requestId: message, seq: 0, piece: { kind: 'ended', reason: 'finished' } })
    saved.push(message)
    const rows = saved.map((text): AskRow => ({ kind: 'question', id: text, text, createdAt: '', unanswered: false }))
    const read = { threadId: 't', listedAt: null, drop: endedTurnIds(chat) }
    chat = threadCaughtUp(chat, read, { status: 'ok', threadId: 't', webLink: null, title: null, rows })
    return [chat.saved?.status === 'ready' && chat.saved.rows.length, ...chat.turns.map((turn) => turn.message)]
  })
  expect(shown).toEqual([[2, 'Lost'], [3]])
})
