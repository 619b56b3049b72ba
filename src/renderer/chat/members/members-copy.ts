/*
 * Holds the wording of the members panel and the add picker in one place, so that the components
 * carry no text of their own.
 */
import { counted } from '../../../bridge/counted'

/**
 * The panel looks up a row's label with `row.kind`, so those keys must match the kinds.
 */
export const MEMBERS_COPY = {
  you: 'You',
  agent: 'Agent',
  person: 'Person',
  members: 'Members',
  count: (count: number) => counted(count, 'member'),
  loading: 'Loading members…',
  failed: 'Couldn’t load the members.',
  empty: 'No people are in this chat.',
  nobodyToAdd: 'There is nobody left to add.',
  notAllowed: 'Only the person who started this chat can add people.',
  notStarted: 'People can be added after the first message.',
  noAgentsToAdd: 'No other agent can join.',
  addAgentHint: 'One agent at a time. It joins with your next message.',
  joinsNext: 'Joins with your next message',
  pickToAdd: 'Pick an agent or a person first.',
  addButton: 'Add',
  adding: 'Adding…',
}
