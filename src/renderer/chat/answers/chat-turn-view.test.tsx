/*
 * Checks when a live turn offers its buttons, and that selected text survives the end of an
 * answer. The chats are built with the store's own functions, each from an earlier one, and
 * rendered without a server. Since `sent` and `begun` are used again later, the tests rely on
 * those functions returning a new chat.
 */
import { render, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { CardsContext, NO_CHAT } from '../cards/chat-cards'
import { addPiece, addTurn, EMPTY_CHAT, type OpenChat, startAnswered } from '../store/open-chat'
import { ChatTurnView } from './chat-turn-view'

const LEAD = { id: null, name: 'Vemra', picture: null }
const BOOK = { viewer: { id: 'maren', name: 'Maren' }, lead: LEAD, agents: [], people: [] }

const sent = addTurn(EMPTY_CHAT, { requestId: 'r', message: 'Hello', card: null, files: [], handoff: null })
const begun = addPiece(sent, { requestId: 'r', seq: 0, piece: { kind: 'text', messageId: 'm', delta: 'Hi' } })
const ended = addPiece(begun, { requestId: 'r', seq: 1, piece: { kind: 'ended', reason: 'finished' } })

function viewOf({ turns: [turn] }: OpenChat) {
  // Narrows the type, and fails loudly if the store ever drops the turn.
  if (!turn) throw new Error('The chat has no turn')
  return <ChatTurnView turn={turn} book={BOOK} webLink={null} followsViewer={false} announce />
}

function buttonsOf(chat: OpenChat) {
  const { unmount } = render(viewOf(chat))
  const names = screen.queryAllByRole('button').map((button) => button.getAttribute('aria-label'))
  // `screen` searches the whole document, so this view must go before the next one is rendered.
  unmount()
  return names
}

test('an answer can be copied once it has ended, and not the word that stands in its place', () => {
  fakeBridge()
  // Cancelled before any piece came, so the answer has no end reason.
  const stopped = startAnswered(sent, 'r', { status: 'cancelled', created: null })
  expect([begun, stopped].flatMap(buttonsOf)).toEqual([])
  expect(buttonsOf(ended)).toContain('Copy')
})

test('marked words stay marked when their answer ends, and hold off its saved copy for 15 seconds', () => {
  fakeBridge()
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const release = vi.fn()
  const holdTurns = vi.fn(() => release)
  const inChat = (chat: OpenChat) => <CardsContext value={{ ...NO_CHAT, holdTurns }}>{viewOf(chat)}</CardsContext>
  const { rerender } = render(inChat(begun))
  // The answer is still growing here, so marking its text takes no hold yet.
  document.getSelection()?.selectAllChildren(screen.getByText('Hi'))
  // Same component at the same place: React keeps the text node, and with it the selection.
  rerender(inChat(ended))
  expect(`${document.getSelection()}`).toBe('Hi')
  expect(holdTurns).toHaveBeenCalledOnce()
  expect(release).not.toHaveBeenCalled()
  // Exactly the length of the hold. The view is still mounted, so this one release comes from the
  // timer and not from the cleanup.
  vi.advanceTimersByTime(15_000)
  expect(release).toHaveBeenCalledOnce()
})
