/*
 * Reads the people of the workspace, the members and agents of a thread, and those who can still
 * join it, and adds one person to a thread. The list calls share one loose reply shape and then
 * check each row with a schema of their own. Lists are cut to a limit after the odd rows are gone.
 * `aboutTheChat` separates a rule of this chat from a lost workspace for the two calls about
 * adding.
 */
import { z } from 'zod'
import { personName } from '../../bridge/account/person-name'
import type { ChatPerson } from '../../bridge/chat/chat-thread'
import type { Refused } from '../backend/api/api-answer'
import { unreadReply } from '../backend/api/ask-route'
import type { Log } from '../backend/logger'
import {
  type ChatRequests,
  DOOR_FORBIDDEN,
  lowerCaseId,
  readableRows,
  textOrNull,
  textsOf,
  threadPath,
} from './create-chat-requests'

const PEOPLE_LIMIT = 1_000
const MEMBERS_LIMIT = 500
const PRIVATE_CALL_THREAD = 'A chat about a call is private.'

/**
 * Rows stay unknown at this stage, so an odd one can't fail the whole reply. `agents` may be
 * absent or null.
 */
const memberList = z.object({ members: z.unknown().array(), agents: z.unknown().array().nullish() })
/**
 * A blank name falls back to the email. A row with neither gets an empty display name, which
 * `refine` turns down, so it is counted as skipped and not shown as a nameless person.
 */
const teamRow = z
  .object({ userId: lowerCaseId, name: textOrNull, email: textOrNull })
  .transform(({ userId, name, email }) => ({ userId, displayName: name?.trim() || email || '', email }))
  .refine(({ displayName }) => displayName !== '')
const addableRow = z.object({ userId: lowerCaseId, displayName: z.string(), email: textOrNull })
const memberRow = z.object({ userId: lowerCaseId, displayName: personName, role: z.string() })
const agentRow = z.object({ id: lowerCaseId, name: z.string(), alwaysOn: z.boolean().default(false) })

/** Who is in a thread, and who can be added. */
export function createChatMembers({ api, log }: { readonly api: ChatRequests; readonly log: Log }) {
  async function listPeople() {
    const answer = await api.ask({
      step: 'people',
      request: { method: 'GET', path: '/api/desktop/team' },
      reply: memberList,
    })
    // This request names no thread, so "not found" can't mean a missing chat and is thrown as an
    // error.
    if (answer.status === 'not-found') throw new Error('Vemra has no list of people')
    if (answer.status !== 'ok') return answer
    return peopleAnswer(api.readRows(teamRow, answer.reply.members, 'chat.team_rows_skipped'))
  }

  async function listMembers(threadId: string) {
    const answer = await api.ask({
      step: 'members',
      request: { method: 'GET', path: threadPath(threadId, 'members') },
      threadId,
      reply: memberList,
    })
    if (answer.status !== 'ok') return answer
    const members = api.readRows(memberRow, answer.reply.members, 'chat.member_rows_skipped')
    const sentAgents = answer.reply.agents ?? []
    // Keeps the first agent of each id. The schema has already put the ids in lower case, so two
    // spellings of one id count as the same agent.
    const agents = readableRows(agentRow, sentAgents).filter(
      ({ id }, index, all) => all.findIndex((agent) => agent.id === id) === index,
    )
    // Counts repeats as well as unreadable rows: 5 sent, with one odd and one repeated, gives 2.
    // It has to be taken before the cut to the limit, or agents beyond it would count too.
    const skipped = sentAgents.length - agents.length
    if (skipped > 0) log.warn('chat.member_agents_skipped', { skipped })
    return { status: 'ok', members: members.slice(0, MEMBERS_LIMIT), agents: agents.slice(0, MEMBERS_LIMIT) } as const
  }

  async function listAddable(threadId: string) {
    const answer = await api.ask({
      step: 'addable',
      request: { method: 'GET', path: threadPath(threadId, 'members/addable') },
      threadId,
      reply: memberList,
      // An owner's rule becomes `not-allowed`; the other rules of the chat mean that there is
      // nobody to offer. Null leaves the refusal to the shared rules.
      own(refused) {
        const about = aboutTheChat(refused)
        return about && (about.ownerOnly ? ({ status: 'not-allowed' } as const) : ({ status: 'nobody' } as const))
      },
    })
    // `nobody` stays inside this method: the caller sees `ok` with an empty list.
    if (answer.status === 'nobody') return peopleAnswer([])
    if (answer.status !== 'ok') return answer
    return peopleAnswer(api.readRows(addableRow, answer.reply.members, 'chat.addable_rows_skipped'))
  }

  async function addMember(threadId: string, userId: string) {
    const answer = await api.ask({
      step: 'add-member',
      request: { method: 'POST', path: threadPath(threadId, 'members'), body: { userId } },
      threadId,
      reply: unreadReply,
      own(refused) {
        const about = aboutTheChat(refused)
        // Unlike `listAddable`, this passes on the text of the refusal, whichever rule of the chat
        // it came from.
        return about && ({ status: 'not-added', message: about.message } as const)
      },
    })
    return answer.status === 'ok' ? ({ status: 'added' } as const) : answer
  }

  return { listPeople, listMembers, listAddable, addMember }
}

function peopleAnswer(people: readonly ChatPerson[]) {
  return { status: 'ok', people: people.slice(0, PEOPLE_LIMIT) } as const
}

/** The server says "forbidden" both for a lost workspace and for a rule of this chat. Only its texts tell which. */
function aboutTheChat(refused: Refused): { readonly message: string; readonly ownerOnly: boolean } | null {
  const { message, userMessage } = textsOf(refused)
  // Tested before the "forbidden" check below, which would otherwise return null for this code.
  if (refused.code === 'call_thread_private') return { message: message ?? PRIVATE_CALL_THREAD, ownerOnly: false }
  if (refused.code !== 'forbidden') return null
  // A `userMessage` is enough to tell that the refusal is about the chat, so it is taken before
  // `message` is compared.
  if (userMessage) return { message: userMessage, ownerOnly: false }
  // A missing text or the workspace's own one gives null, and the shared rules then decide.
  // Another text is read as a rule for owners.
  return message && message !== DOOR_FORBIDDEN ? { message, ownerOnly: true } : null
}
