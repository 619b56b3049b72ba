/*
 * Drives the provider through a consumer that shows the roster status and the manager's name, with
 * reads that the test settles by hand and in any order. That makes it possible to check late
 * answers, a failed reload and a change of epoch one after the other.
 */
import { act, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { AgentFacesProvider, useAgentFace, useAgentRoster } from './agent-faces-provider'

function Shown() {
  const { status, reload } = useAgentRoster()
  const { name } = useAgentFace({ agentName: null })
  return (
    <button type="button" onClick={reload}>
      {status} {name}
    </button>
  )
}

test('the newest read wins, and a failure keeps the known agents, but not into another workspace', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  type Answer = Awaited<ReturnType<Parameters<typeof AgentFacesProvider>[0]['listAgents']>>
  const reads: { resolve: (answer: Answer) => void; reject: (error: Error) => void }[] = []
  // The index in `reads` is the order of the requests: 0 for epoch 1, 1 for epoch 2, 2 for the
  // reload.
  const listAgents = () => new Promise<Answer>((resolve, reject) => void reads.push({ resolve, reject }))
  const answer = (read: number, name: string) => {
    // It has to be a manager, because `Shown` asks for the agent without a name.
    const agents = [{ id: name, name, description: null, initials: '', picture: null, isManager: true }]
    return act(async () => reads[read]?.resolve({ status: 'ok', agents }))
  }
  const inEpoch = (epoch: number) => (
    <AgentFacesProvider listAgents={listAgents} epoch={epoch}>
      <Shown />
    </AgentFacesProvider>
  )
  const { rerender } = render(inEpoch(1))
  rerender(inEpoch(2))
  await answer(1, 'Captain')
  await answer(0, 'Late')
  expect(screen.getByRole('button').textContent).toBe('ready Captain')

  // The click reloads within the same epoch, so Captain stays while the status changes.
  await act(async () => screen.getByRole('button').click())
  expect(screen.getByRole('button').textContent).toBe('loading Captain')
  await act(async () => reads[2]?.reject(new Error('No main process')))
  expect(screen.getByRole('button').textContent).toBe('failed Captain')

  rerender(inEpoch(3))
  // No read has answered for epoch 3 yet: the agents were emptied during the render, which leaves
  // the default name.
  expect(screen.getByRole('button').textContent).toBe('loading Vemra')
})
