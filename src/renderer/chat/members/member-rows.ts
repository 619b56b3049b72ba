/*
 * Builds the one ordered list of a chat's members from the lead, the members that were read, the
 * viewer and the roster. It works before the read is done too: the list then holds just the viewer
 * and the lead. The keys follow the same scheme as those of a listed thread, with a bare "agent"
 * for the lead.
 */
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { Face } from '../../shared/faces/face-of'
import type { MemberRow } from '../faces/chat-faces'

/** The signed-in person. `id` is in lower case. */
export type Viewer = { readonly id: string; readonly name: string }

/** The agent that a chat is with. */
export type Lead = Face & { readonly id: string | null }

type MemberAgent = { readonly id: string; readonly name: string; readonly alwaysOn: boolean }

export type MembersRead =
  /** "unsaved": the chat has no thread yet. */
  | { readonly status: 'unsaved' | 'loading' | 'failed' }
  | {
      readonly status: 'ready'
      readonly people: readonly { readonly userId: string; readonly displayName: string }[]
      readonly agents: readonly MemberAgent[]
    }

/** The viewer, the lead, the agents that joined, then the other people. */
export function memberRows(
  lead: Lead,
  members: MembersRead,
  viewer: Viewer,
  roster: readonly Pick<ChatAgent, 'id' | 'picture'>[],
): MemberRow[] {
  const { people, agents } = members.status === 'ready' ? members : { people: [], agents: [] }
  // Until the read is ready the viewer is taken to be a member. After that the viewer has a row
  // only if the list of people has that id.
  const hasViewer = members.status !== 'ready' || people.some(({ userId }) => userId === viewer.id)
  const you: MemberRow = { key: `user:${viewer.id}`, name: viewer.name, kind: 'you', userId: viewer.id }
  const joined = agents
    .filter((agent) => !isLead(agent, lead))
    .map(({ id, name }): MemberRow => {
      // The members that were read carry no picture, so it is looked up in the roster. An agent
      // that isn't there stays without one.
      const picture = roster.find((agent) => agent.id === id)?.picture
      return { key: `agent:${id}`, name, kind: 'agent', picture }
    })
  // The viewer is left out here, having had a row already as "you".
  const others = people
    .filter(({ userId }) => userId !== viewer.id)
    .map(({ userId, displayName }): MemberRow => ({ key: `user:${userId}`, name: displayName, kind: 'person', userId }))
  return [
    ...(hasViewer ? [you] : []),
    { key: 'agent', name: lead.name, kind: 'agent', picture: lead.picture },
    ...joined,
    ...others,
  ]
}

function isLead(agent: MemberAgent, lead: Lead): boolean {
  // An agent that is always on gets no row of its own, whoever leads. Otherwise ids decide, with
  // the lead's put in lower case first: "A1" matches "a1". Names are compared only when the lead
  // has no id.
  return agent.alwaysOn || (lead.id ? agent.id === lead.id.toLowerCase() : agent.name === lead.name)
}
