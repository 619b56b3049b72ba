/*
 * Checks the order in which an agent is looked up: by id, then by a name that only one agent has,
 * or as the sole manager when no name is given. What the message itself carries, a name or a
 * picture, wins over the agent found.
 */
import { expect, test } from 'vitest'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import { type AgentWho, DEFAULT_AGENT_NAME, faceOf } from './face-of'

/**
 * The picture contains the id, so that a result shows which agent matched, even between two of the
 * same name.
 */
const agent = (id: string, name: string, isManager = false): ChatAgent => ({
  id,
  name,
  isManager,
  description: null,
  initials: '',
  picture: `picture of ${id}`,
})
/**
 * The two named Research can be told apart by id only.
 */
const AGENTS = [agent('m', 'Captain', true), agent('r1', 'Research'), agent('r2', 'Research'), agent('w', 'Writer')]

test.each<{ case: string; who: AgentWho; agents?: ChatAgent[]; face: [string, string | null] }>([
  { case: 'by id', who: { agentId: 'r2', agentName: 'Research' }, face: ['Research', 'picture of r2'] },
  { case: 'by name when the id is gone', who: { agentId: 'x', agentName: 'Writer' }, face: ['Writer', 'picture of w'] },
  { case: 'two of one name', who: { agentName: 'Research' }, face: ['Research', null] },
  { case: 'no name is the manager', who: { agentName: null }, face: ['Captain', 'picture of m'] },
  {
    case: 'two managers are none',
    who: { agentName: null },
    agents: [...AGENTS, agent('m2', 'Mate', true)],
    face: [DEFAULT_AGENT_NAME, null],
  },
  { case: 'a picture that came along', who: { agentName: 'Writer', picture: 'own' }, face: ['Writer', 'own'] },
])('$case', ({ who, agents = AGENTS, face: [name, picture] }) => {
  expect(faceOf(who, agents)).toEqual({ name, picture })
})
