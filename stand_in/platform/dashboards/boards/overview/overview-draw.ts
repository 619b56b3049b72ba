import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../../../src/bridge/time/time-units'
import { stableId } from '../../../company/stable-id'
import type { Caller } from '../../../route'
import type { PlatformState } from '../../../state'
import { agencyMonths } from '../../agency-months'
import { sourcesFor } from './source-tree'

const ready = (value: unknown) => ({ ok: true, value })

/** The whole overview board. Its folders, lists and workload are the caller's own; all else is stored. */
export function overviewDraw(state: PlatformState, caller: Caller, theme: string | null, brand: object | null = null) {
  const { sourceTree, workloadBySpaceId } = sourcesFor(state, caller)
  const projects = sourceTree.find(({ name }) => name === 'Projects')
  const hall = projects?.folders.find(({ name }) => name === 'Harbour Hall')
  const source = { spaceId: projects?.id, folderId: hall?.id, listId: hall?.lists[0]?.id }
  const ago = (ms: number) => new Date(state.now() - ms).toISOString()
  const attention = (name: string, initials: string, tone: string, flag: string) => {
    const folder = projects?.folders.find((candidate) => candidate.name === name)
    const id = folder?.id ?? stableId('client folder', name)
    return { id, spaceId: folder ? projects?.id : null, name, initials, tone, flag }
  }

  return {
    shared: false,
    theme,
    brand,
    sourceTree,
    aiFirst: ready(AI_FIRST),
    glance: ready({
      activeAgentCount: state.company.agents.length,
      approvalsWaitingCount: 3,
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
      clientsRollup: ready({
        totalCount: 8,
        count: {
          countTotal: 8,
          countLabel: '8 active',
          hiddenPrivateNote: null,
          listedActiveCount: 8,
          inactiveCount: 2,
        },
        totalMrrCents: agencyMonths(state).accounts.reduce((sum, { feeCents }) => sum + feeCents, 0),
        overdueOver30Count: 1,
        quietCount: 1,
        currentCount: 5,
        mildlyOverdueCount: 1,
        attention: [
          attention('Sundial Hotels', 'SH', 'critical', '42 days overdue'),
          attention('Kiyose Library', 'KL', 'watch', 'Quiet for 3 weeks'),
        ],
      }),
      recurringTasks: ready([
        { id: 'minutes', name: 'Write up the week’s client calls', cadence: 'Fridays', status: 'active' },
        { id: 'tenders', name: 'Look for new tenders in Ireland and Portugal', cadence: 'Daily', status: 'active' },
        { id: 'calibration', name: 'Ask who calibrates the meters next month', cadence: 'Monthly', status: 'paused' },
      ]),
      anomalyFeed: ready([
        { id: 'drive', severity: 'high', findingType: 'connector_health', title: 'google_drive disconnected' },
        { id: 'hours', severity: 'medium', findingType: 'Hours', title: 'Night noise took twice its estimate' },
        { id: 'tags', severity: 'low', findingType: 'Calls', title: 'Four calls have no client' },
      ]),
      recentChats: ready([
        { id: 'hall', title: 'Next steps for the hall', lastMessageAt: ago(12 * MINUTE_MS) },
        { id: 'panels', title: 'Panels for small classrooms', lastMessageAt: ago(5 * HOUR_MS) },
        { id: 'untitled', title: null, lastMessageAt: ago(3 * DAY_MS) },
      ]),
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

const card = (templateKey: string, config: object = {}) => ({ id: templateKey, templateKey, config })

const AI_FIRST = {
  status: 'ready',
  view: {
    score: 72,
    fillPercent: 72,
    companyViewHref: '/company',
    rows: [
      step('company', 'Company profile', '6 of 6', '/company'),
      step('knowledge', 'Documents in the knowledge base', '48', '/cortex'),
      step('connectors', 'Connected tools', '5 of 8', '/integrations'),
      step('agents', 'Agents at work', '4', '/agents'),
      { ...step('team', 'People who ask agents each week', '7 of 12', null), comingSoon: 'Opens later this year' },
    ],
  },
}

function step(id: string, label: string, count: string, href: string | null) {
  return { id, label, count, href, comingSoon: null as string | null }
}
