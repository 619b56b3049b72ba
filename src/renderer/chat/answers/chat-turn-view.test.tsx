import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { addPiece, addTurn, EMPTY_CHAT, type OpenChat, startAnswered } from '../store/open-chat'
import { ChatTurnView } from './chat-turn-view'

const LEAD = { id: null, name: 'Vemra', picture: null }
const BOOK = { viewer: { id: 'maren', name: 'Maren' }, lead: LEAD, agents: [], people: [] }

function buttonsOf({ turns: [turn] }: OpenChat) {
  if (!turn) throw new Error('The chat has no turn')
  const { unmount } = render(<ChatTurnView turn={turn} book={BOOK} webLink={null} followsViewer={false} announce />)
  const names = screen.queryAllByRole('button').map((button) => button.getAttribute('aria-label'))
  unmount()
  return names
}

test('an answer can be copied once it has ended, and not the word that stands in its place', () => {
  fakeBridge()
  const sent = addTurn(EMPTY_CHAT, { requestId: 'r', message: 'Hello', card: null, files: [], handoff: null })
  const begun = addPiece(sent, { requestId: 'r', seq: 0, piece: { kind: 'text', messageId: 'm', delta: 'Hi' } })
  const ended = addPiece(begun, { requestId: 'r', seq: 1, piece: { kind: 'ended', reason: 'finished' } })
  const stopped = startAnswered(sent, 'r', { status: 'cancelled', created: null })
  expect([begun, stopped].flatMap(buttonsOf)).toEqual([])
  expect(buttonsOf(ended)).toContain('Copy')
})
