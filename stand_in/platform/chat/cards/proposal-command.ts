/*
 * Acts as Noor on the newest proposal that is still open, in whichever chat it sits. Approve and
 * reject go through decideAction, as the app's routes do, while an edit replaces the action's
 * payload directly.
 */
import { decideAction } from '../../actions/action-store'
import { isOpen } from '../../actions/agent-action'
import { PEOPLE } from '../../company/people'
import type { Command } from '../../domain'
import { chatStore } from '../chat-store'
import { proposalStore } from './proposal-store'

const ADDITION = 'Noor will join too.'
/** The first of these that a payload has is the one that gets edited. */
const TEXT_FIELDS = ['text', 'body', 'description', 'change_summary', 'title']

export const proposalCommand: Command = {
  usage: 'proposal <edit|approve|reject>',
  help: 'Noor edits or decides the newest proposal that waits in a chat',
  run([verb], state) {
    if (verb !== 'edit' && verb !== 'approve' && verb !== 'reject') return null
    chatStore(state) // Stages the seeded proposals.
    const newest = [...proposalStore(state).values()].findLast(({ action }) => isOpen(action))
    if (!newest) return 'No proposal is waiting.'
    const { action, thread } = newest
    if (verb !== 'edit') {
      decideAction(state, { person: PEOPLE.noor, workspace: thread.workspace, role: 'admin' }, action.id, verb)
      return `"${action.title}" is ${action.status}.`
    }
    // The order of TEXT_FIELDS decides, not that of the payload: the task seed has a title and a
    // description, and its description gets edited.
    const field = TEXT_FIELDS.find((name) => name in action.payload)
    if (!field) return `"${action.title}" has no text to edit.`
    // The payload may still be the seed's own object, so the edit builds a new one. Writing into
    // it would change later proposals from the same seed.
    action.payload = { ...action.payload, [field]: `${action.payload[field]} ${ADDITION}` }
    return `Noor edited "${action.title}".`
  },
}
