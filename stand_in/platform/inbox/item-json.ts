// Writes inbox items as the API sends them.
import type { AgentAction } from '../actions/agent-action'
import { callStore } from '../calls/call-store'
import { approveBlocked, lacksRecipient, proposalStore } from '../chat/cards/proposal-store'
import type { Company } from '../company/create-company'
import type { Person } from '../company/people'
import { stableId } from '../company/stable-id'
import { cortexStore } from '../cortex/cortex-store'
import type { PlatformState } from '../state'
import { photoAddress } from '../storage/picture-routes'
import { presetAvatar } from '../web_app/resizer-routes'
import type { DecisionSeed, ItemSeed } from './inbox-seeds'
import { HOUR_MS, type Inbox, type Item } from './inbox-store'

const SLACK_MENTION = /<@\w+\|([^>]+)>/g
const GUEST_REASON = { reason: 'needs_permission', sentence: 'Guests can’t decide for the team.' }
const MEMBER_REASON = { reason: 'needs_permission', sentence: 'Ask an owner or an admin.' } as const
const RECIPIENT_REASON = { reason: 'needs_input', sentence: 'Add a recipient in the chat first.' } as const

/**
 * The part of a seed that a chat's proposal can supply too, so that `decisionJson` treats both
 * alike.
 */
type DecisionDetails = Pick<DecisionSeed, 'summary' | 'client' | 'cannotDecide' | 'productName' | 'where' | 'send'>

/**
 * Joins the action, which holds the current title, status and payload, with details that the
 * action lacks. These come from the inbox's seed, or from the chat's proposal if the inbox has no
 * decision with that id.
 */
export function decisionJson(state: PlatformState, inbox: Inbox, action: AgentAction) {
  const found = inbox.items.get(action.id)?.seed
  const seed = found?.kind === 'decision' ? found : chatDetailsOf(state, inbox, action)
  const { id, title, createdAt, status, actionType, payload } = action
  // For a guest this reason replaces the seed's own.
  const cannotDecide = inbox.owner.role === 'guest' ? GUEST_REASON : seed?.cannotDecide
  // With neither seed nor proposal, the folder's name in the payload serves as the client's name
  // to find the project.
  const client = seed ? seed.client : String(payload.folder_name)
  return {
    ...commonJson(state, inbox, { id, createdAt }, { ...seed, title, client, agent: action.agentName }),
    kind: 'decision',
    canDecide: status === 'pending' && !cannotDecide,
    cannotDecideReason: cannotDecide?.reason ?? null,
    cannotDecideSentence: cannotDecide?.sentence ?? null,
    details: { where: seed?.where ?? null, send: sendJson(state, seed) },
    detail: {
      status,
      actionType,
      revertStatus: action.revertStatus ?? null,
      payloadAfter: payload,
      productName: seed?.productName ?? null,
    },
  }
}

/** What the inbox tells of a chat's proposal, read from its payload so that an edit in the chat shows here too. */
function chatDetailsOf(state: PlatformState, { owner }: Inbox, action: AgentAction): DecisionDetails | undefined {
  const proposal = proposalStore(state).get(action.id)
  if (!proposal) return undefined
  // A value that isn't a string counts as missing.
  const text = (name: string) => (typeof action.payload[name] === 'string' ? action.payload[name] : undefined)
  // The first one present wins: the mail address, then the label of the target, then the channel.
  const to = text('recipient_email') ?? text('targetLabel') ?? text('channel')
  const body = text('body') ?? text('text')?.replace(SLACK_MENTION, '@$1')
  // `send` appears only with both a recipient and a text. Of the two reasons at the end, the later
  // spread wins, so somebody who may not approve is told to ask an owner or an admin even if the
  // recipient is missing as well.
  return {
    summary: proposal.seed.rationale ?? text('description'),
    client: text('agency_client_name'),
    ...(to && body && { send: { to, body, subject: text('subject') } }),
    ...(lacksRecipient(action) && { cannotDecide: RECIPIENT_REASON }),
    ...(approveBlocked(action, owner) && { cannotDecide: MEMBER_REASON }),
  }
}

/** Null for the call of somebody who has had none. */
export function otherItemJson(state: PlatformState, inbox: Inbox, item: Item) {
  const { seed } = item
  // `canDecide` is false because these kinds have no action that could be approved.
  const common = { ...commonJson(state, inbox, item, seed), kind: seed.kind, canDecide: false }
  switch (seed.kind) {
    case 'question':
      return { ...common, details: { options: seed.options }, detail: { threadId: stableId('chat', 'Galway tender') } }
    case 'knowledge': {
      const { folders } = cortexStore(state).libraryOf(inbox.owner.workspace)
      // The folder is found by the client's name. Without a client or such a folder, both fields
      // are null.
      const folder = seed.client ? [...folders.values()].find(({ name }) => name === seed.client) : undefined
      return { ...common, detail: { folderId: folder?.id ?? null, folderName: folder?.name ?? null } }
    }
    case 'call': {
      const call = newestCallOf(state, inbox.owner.person)
      if (!call) return null
      const participants = [...call.team.map(({ name }) => name), ...call.guests]
      const details = { participants, startedAt: new Date(call.startedAt).toISOString(), durationMs: call.durationMs }
      // The call's id and title replace those of the item, while `createdAt` stays the item's.
      return { ...common, id: call.id, title: call.title, details, detail: {} }
    }
    // Meant for reviews. A decision would end up here too, so callers have to pass items from
    // `otherItemsOf`, which leaves decisions out.
    default:
      return { ...common, detail: { presentationId: stableId('presentation', seed.title) } }
  }
}

/**
 * `since` has to be a plain date: 2021-03-01 becomes midnight UTC of that day.
 */
export function projectJson({ id, name, city, since }: Company['clients'][number]) {
  return { id, name, tag: city, startDate: `${since}T00:00:00.000Z` }
}

export function assigneeJson({ backendUrl }: PlatformState, person: Person) {
  return { name: person.name, avatarUrl: photoAddress(backendUrl, person) }
}

function commonJson(
  state: PlatformState,
  { owner }: Inbox,
  { id, createdAt }: Pick<Item, 'id' | 'createdAt'>,
  seed: Pick<ItemSeed, 'title' | 'agent' | 'summary' | 'client' | 'isUrgent'>,
) {
  // Matched by exact name. Without a match, both project fields are null.
  const project = state.company.clients.find(({ name }) => name === seed.client)
  return {
    id,
    title: seed.title,
    summary: seed.summary ?? null,
    createdAt: new Date(createdAt).toISOString(),
    isUrgent: seed.isUrgent ?? false,
    agent: { name: seed.agent, avatarUrl: presetAvatar(seed.agent) },
    assignee: assigneeJson(state, owner.person),
    projectId: project?.id ?? null,
    projectName: project?.name ?? null,
  }
}

function sendJson({ startedAt }: PlatformState, seed: DecisionDetails | undefined) {
  if (!seed?.send) return null
  const { to, subject = null, inHours, body } = seed.send
  // With `inHours` at 16, `when` is 57,600,000 ms after the start. Left out or zero, it is null.
  return { to, subject, body, when: inHours ? new Date(startedAt + inHours * HOUR_MS).toISOString() : null }
}

/**
 * Takes calls with finished notes that the person took part in, and returns undefined if there are
 * none. The call must have ended before the platform started: one that began 30 minutes earlier
 * and lasts 45 is left out.
 */
function newestCallOf(state: PlatformState, person: Person) {
  return callStore(state)
    .all()
    .filter((call) => call.team.includes(person) && call.notes === 'succeeded' && !call.live && !call.joinFailure)
    .filter((call) => call.startedAt + call.durationMs < state.startedAt)
    .sort((one, other) => other.startedAt - one.startedAt)[0]
}
