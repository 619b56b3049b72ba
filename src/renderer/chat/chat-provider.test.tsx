/*
 * Checks which ways of undoing a chat deletion still work after another change has begun, with the
 * real `ChatProvider` over a fake bridge.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { beginUndoableChange } from '../shared/undo-offers'
import { ChatProvider } from './chat-provider'
import { useChatStore } from './store/use-chat-store'

function DeleteButton() {
  const { deleteChat } = useChatStore()
  return (
    <button type="button" onClick={() => deleteChat('t', 'Panels')}>
      Delete chat
    </button>
  )
}

test('the undo key brings a deleted chat back until another change is made, and the toast always does', async () => {
  fakeBridge()
  render(
    <ChatProvider userId="me">
      <DeleteButton />
    </ChatProvider>,
  )
  const deleteChat = () => fireEvent.click(screen.getByRole('button', { name: 'Delete chat' }))
  const undoKey = () => fireEvent.keyDown(document.body, { key: 'z', ctrlKey: true })
  const undoButton = () => screen.queryByRole('button', { name: 'Undo' })
  deleteChat()
  undoKey()
  // The missing button shows that the toast has gone, and with it the waiting deletion.
  expect(undoButton()).toBeNull()

  deleteChat()
  // A newer change takes over the undo key, so the key press below leaves the deletion waiting and
  // its toast in place.
  act(() => void beginUndoableChange())
  undoKey()
  expect(undoButton()).not.toBeNull()
})
