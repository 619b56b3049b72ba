/*
 * Gathers everything the overview board shows into one object: the source tree, the cards and the
 * answers that fill them. It begins with `sourcesFor`, whose tree is already cut down to what the
 * caller may see, and looks up one space and one folder in it by name. Their ids then configure
 * the workload, list and folder cards, and the space also links clients to their folders. Chats,
 * schedules, approvals and client accounts are computed from the state, while findings, procedures
 * and several totals are written here as constants.
 */
import { nameInitials } from '../../../../../src/renderer/shared/faces/name-initials'
import { isOpen } from '../../../actions/agent-action'
import { chatStore } from '../../../chat/chat-store'
import { stableId } from '../../../company/stable-id'
import { cortexStore } from '../../../cortex/cortex-store'
import { actionsOf, inboxOf } from '../../../inbox/inbox-store'
import type { Caller } from '../../../route'
import type { PlatformState } from '../../../state'
import { agentSchedules } from '../../../tasks/pages/agent-schedules'
import { agencyMonths, type ClientAccount } from '../../agency-months'
import { sourcesFor } from './source-tree'

/**
 * Derived from the return value of `sourcesFor`, so a change to the tree there shows up here as a
 * type error.
 */
type SourceSpace = ReturnType<typeof sourcesFor>['sourceTree'][number]

/**
 * The wrapper for an answer that succeeded. An exception in one of the helpers is not caught here,
 * so it stops the whole draw.
 */
const ready = (value: unknown) => ({ ok: true, value })

/** The whole overview board. Counts and chats are the caller's own. The tasks, findings and documents are stored. */
export function overviewDraw(state: PlatformState, caller: Caller, theme: string | null, brand: object | null = null) {
  const { sourceTree, workloadBySpaceId } = sourcesFor(state, caller)
  // The search covers the visible spaces only. If the caller can't see this one, or it gets
  // another name, `projects` is undefined and the optional chaining below leaves the ids undefined
  // instead of throwing.
  const projects = sourceTree.find(({ name }) => name === 'Projects')
  const hall = projects?.folders.find(({ name }) => name === 'Harbour Hall')
  const agentCount = state.company.agents.length
  // The first list of the folder stands for it; a folder without lists gives an undefined
  // `listId`.
  const source = { spaceId: projects?.id, folderId: hall?.id, listId: hall?.lists[0]?.id }

  return {
    shared: false,
    theme,
    brand,
    sourceTree,
    aiFirst: ready(aiFirst(cortexStore(state).libraryOf(caller.workspace).documents.size, agentCount)),
    glance: ready({
      activeAgentCount: agentCount,
      approvalsWaitingCount: actionsOf(state, inboxOf(state, caller)).filter(isOpen).length,
      connectorsReadyCount: 5,
    }),
    cards: [
      card('anomaly_feed'),
      card('recent_chats'),
      card('workload_by_status', source),
      card('sops'),
      card('lists', source),
      card('folders', source),
      card('sows'),
      card('decision_queue'),
    ],
    answers: {
      clientsRollup: ready(clientsRollup(state, projects)),
      recurringTasks: ready(
        agentSchedules(state, caller.workspace).map(({ id, description, cadence, isActive }) => ({
          ...{ id, name: description, cadence: capitalized(cadence), status: isActive ? 'active' : 'paused' },
        })),
      ),
      anomalyFeed: ready([
        { id: 'drive', severity: 'high', findingType: 'connector_health', title: 'google_drive disconnected' },
        { id: 'hours', severity: 'medium', findingType: 'Hours', title: 'Night noise took twice its estimate' },
        { id: 'tags', severity: 'low', findingType: 'Calls', title: 'Four calls have no client' },
      ]),
      recentChats: ready(recentChats(state, caller)),
      sops: ready({
        total: 5,
        docs: [
          { slug: 'how-we-work', title: 'How we work', trailing: 'Handbook' },
          { slug: 'when-we-bid', title: 'When we bid', trailing: 'Tenders' },
        ],
      }),
      sows: ready({ total: 0, docs: [] }),
      workloadBySpaceId: ready(workloadBySpaceId),
    },
  }
}

/**
 * The counts overlap and need not add up to the total. A red account that is also quiet counts as
 * overdue and as quiet, and a quiet green one as current and as quiet. Yellow is the exception: a
 * quiet yellow account is left out of `mildlyOverdueCount`. Fees are summed in cents, and with no
 * accounts the sum is 0.
 */
function clientsRollup(state: PlatformState, projects: SourceSpace | undefined) {
  const { accounts } = agencyMonths(state)
  const total = accounts.length
  const countOf = (has: (account: ClientAccount) => boolean) => accounts.filter(has).length
  return {
    totalCount: total,
    count: { countTotal: total, countLabel: `${total} active`, listedActiveCount: total, inactiveCount: 1 },
    totalMrrCents: accounts.reduce((sum, { feeCents }) => sum + feeCents, 0),
    overdueOver30Count: countOf(({ status }) => status === 'red'),
    quietCount: countOf(({ isQuiet }) => isQuiet),
    currentCount: countOf(({ status }) => status === 'green'),
    mildlyOverdueCount: countOf(({ status, isQuiet }) => status === 'yellow' && !isQuiet),
    attention: accounts
      .filter(({ status, isQuiet }) => status === 'red' || isQuiet)
      .map(({ client: { name }, status, daysOverdue }) => {
        // Client and folder are matched by exact name. Without a visible folder the row still gets
        // a repeatable id from `stableId`, and a null `spaceId` shows that there is no folder to
        // open. Below, red is tested first, so an account that is both overdue and quiet is
        // flagged with its days overdue.
        const folder = projects?.folders.find((candidate) => candidate.name === name)
        return {
          id: folder?.id ?? stableId('client folder', name),
          spaceId: folder ? projects?.id : null,
          ...{ name, initials: nameInitials(name) },
          tone: status === 'red' ? 'critical' : 'watch',
          flag: status === 'red' ? `${daysOverdue} days overdue` : 'Quiet for 3 weeks',
        }
      }),
  }
}

/**
 * Keeps threads of this workspace that have the caller as a member and hold at least one message.
 * The time is that of the last message in the array, which must therefore be in order. Times are
 * compared as text, so they need one format that sorts by date, such as ISO. Cutting to three
 * comes after the sort, or newer chats could be lost, and sorting the mapped copy leaves the
 * store's order alone.
 */
function recentChats(state: PlatformState, { person, workspace }: Caller) {
  return [...chatStore(state).values()]
    .filter((thread) => thread.workspace === workspace && thread.members.includes(person) && thread.messages.length > 0)
    .map(({ id, title, createdAt, messages }) => ({
      id,
      title,
      lastMessageAt: messages.at(-1)?.createdAt ?? createdAt,
    }))
    .sort((a, b) => b.lastMessageAt.localeCompare(a.lastMessageAt))
    .slice(0, 3)
}

/**
 * The id is the template key itself, so a template used twice on this board would give two cards
 * the same id.
 */
const card = (templateKey: string, config: object = {}) => ({ id: templateKey, templateKey, config })

/**
 * The document and agent counts are the only live figures. The score and the other rows are fixed
 * and don't move with them.
 */
function aiFirst(documentCount: number, agentCount: number) {
  return {
    status: 'ready',
    view: {
      score: 72,
      fillPercent: 72,
      companyViewHref: '/company',
      rows: [
        step('company', 'Company profile', '6 of 6', '/company'),
        step('knowledge', 'Documents in the knowledge base', String(documentCount), '/cortex'),
        step('connectors', 'Connected tools', '5 of 8', '/integrations'),
        step('agents', 'Agents at work', String(agentCount), '/agents'),
        { ...step('team', 'People who ask agents each week', '7 of 12', null), comingSoon: 'Opens later this year' },
      ],
    },
  }
}

/**
 * `weekly` becomes `Weekly`, and an empty word stays empty, since `charAt(0)` then gives an empty
 * string.
 */
const capitalized = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)

/**
 * The cast widens `comingSoon`, so plain rows and the `team` row, which replaces the null with a
 * text, fit one type.
 */
function step(id: string, label: string, count: string, href: string | null) {
  return { id, label, count, href, comingSoon: null as string | null }
}
