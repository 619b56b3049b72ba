import { act, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import type { AuthUser } from '../../bridge/account/auth-state'
import { AgentFacesProvider } from '../shared/faces/agent-faces-provider'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { ChatPage } from './chat-page'
import { ChatProvider } from './chat-provider'

const MAREN = { id: 'maren', name: 'Maren', email: 'maren@example.com' } as AuthUser // What the page shows of her.
const OPTIONS = ['Hall', 'School'].map((name) => ({ id: name, name }))

/** Jsdom has none. */
class NoObserver {
  observe() {}
  disconnect() {}
}

test('somebody who has to choose a workspace is asked to, and isn’t told that reads failed', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.stubGlobal('ResizeObserver', NoObserver)
  const refused = async () => ({ status: 'needs-workspace', workspaces: OPTIONS }) as const
  const bridge = fakeBridge({ chat: { listThreads: refused, listAgents: refused } })
  render(
    <KeptPagesProvider userId={MAREN.id}>
      <AgentFacesProvider listAgents={refused} epoch="">
        <ChatProvider userId={MAREN.id}>
          <ChatPage user={MAREN} />
        </ChatProvider>
      </AgentFacesProvider>
    </KeptPagesProvider>,
  )
  await act(async () => {})
  await bridge.emit('workspace.onStateChanged', { status: 'ready', chosen: null, options: OPTIONS })
  screen.getByRole('button', { name: 'School' })
  expect(screen.queryByRole('button', { name: 'Try again' })).toBeNull()
})
