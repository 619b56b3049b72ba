/*
 * Holds the words of the hand-off menu, its chip and its notes about files.
 */
import { counted } from '../../../../bridge/counted'

/**
 * `agentsNote` looks up `loading` and `failed` by the roster's status, so those two keys must
 * match the status names.
 */
export const HAND_OFF_COPY = {
  menu: 'People and agents',
  people: 'People',
  agents: 'Agents',
  found: (count: number, name: string) => `${counted(count, 'suggestion')}, ${name} selected`,
  loading: 'Loading agents…',
  failed: 'Couldn’t load the agents.',
  none: 'There’s no other agent to hand this to.',
  noMatch: 'No agent matches.',
  peopleLoading: 'Loading people…',
  peopleFailed: 'Couldn’t load the people.',

  chips: 'Hand off to',
  remove: (name: string) => `Remove ${name}`,
  placeholder: (name: string) => `Write to ${name}`,
  noFiles: 'A message to another agent can’t carry files.',
  removeFiles: (name: string) => `Remove the files to send this to ${name}.`,
}
