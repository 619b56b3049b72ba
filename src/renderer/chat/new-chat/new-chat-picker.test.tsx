/*
 * Runs the new chat dialog against a fake bridge and checks what it asks the bridge to create.
 * `openPicker` answers the agent and people reads before a test goes on, and `startWith` ticks
 * names and presses Start. The create request is answered just where a test cares about what
 * follows it.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { type AnswerOf, fakeBridge } from '../../../../tests/fake-bridge'
import { chatAgent } from '../test-records'
import { NewChatPicker } from './new-chat-picker'

const AGENTS = [chatAgent('Minutes'), chatAgent('Survey')]

async function openPicker(agents: AnswerOf<'chat.listAgents'>) {
  // With projects unsupported, the project button isn't drawn.
  const bridge = fakeBridge({ chat: { listClients: async () => ({ status: 'unsupported' }) } })
  const onStart = vi.fn()
  render(<NewChatPicker open viewerId="ME" onStart={onStart} onClose={() => {}} returnFocus={() => {}} />)
  await bridge.answer('chat.listAgents', agents)
  // The one person is the viewer, written "me" here and "ME" in the prop. The first test checks
  // that the viewer isn't offered despite the different case.
  await bridge.answer('chat.listPeople', { status: 'ok', people: [{ userId: 'me', displayName: 'Me', email: null }] })
  return { bridge, onStart }
}

async function startWith(...names: string[]) {
  // Clicks one at a time and in the given order, as that order decides which agent leads.
  for (const name of names) await userEvent.click(screen.getByRole('checkbox', { name }))
  await userEvent.click(screen.getByRole('button', { name: 'Start chat' }))
}

test('the agent picked first leads, and a refusal keeps the picks', async () => {
  const { bridge, onStart } = await openPicker({ status: 'ok', agents: AGENTS, severalAgents: true })
  expect(screen.queryByRole('checkbox', { name: 'Me' })).toBeNull()
  await startWith('Survey', 'Minutes')
  await bridge.answer('chat.createThread', { status: 'agent-not-available', message: 'Survey is paused.' })
  expect(screen.getByRole('alert').textContent).toBe('Survey is paused.')

  // No names this time: the ticks must have outlived the refusal, or Start would have nothing to
  // send.
  await startWith()
  await bridge.answer('chat.createThread', { status: 'created', threadId: 't', webLink: null })
  // Takes the second request, since the first was refused. Survey leads because it was ticked
  // first, although Minutes comes first in the list.
  expect(bridge.requests('chat.createThread').at(-1)).toEqual(['Survey', ['Minutes'], null, ''])
  expect(onStart).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ agentId: 'Survey' }))
})

test('where a chat takes one agent, a second can’t be picked', async () => {
  const { bridge } = await openPicker({ status: 'ok', agents: AGENTS, severalAgents: false })
  // The click on Minutes must change nothing, so the list of further agents stays empty in the
  // request.
  await startWith('Survey', 'Minutes')
  expect(bridge.requests('chat.createThread')).toEqual([['Survey', [], null, '']])
})

test('a workspace with only its manager offers it, and sends no agent id', async () => {
  const { bridge } = await openPicker({ status: 'manager-only' })
  await startWith('Vemra')
  expect(bridge.requests('chat.createThread')).toEqual([[null, [], null, '']])
})
