/*
 * Shows cards and states of the overview board with fixed sample data, one specimen for each
 * theme. The samples are passed straight in as props, so neither a draw nor an answer gate is
 * involved. A provider around them all replaces the board's fetch with one that accepts every
 * request, so an approval that goes through it succeeds without a server.
 */
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { BoardFetchProvider } from '../contract/board-fetch'
import { DashboardAiFirstModule } from './cards/ai-first-module'
import { DecisionQueueCard } from './cards/decision-queue-card'
import { PulseFeed } from './cards/pulse-feed'
import { RecentDecisionsCard } from './cards/recent-decisions-card'
import { TeamActivityCard } from './cards/team-activity-card'
import { CardLoadError, CardNotSent, CardOutline } from './frame/card-states'
import type { PulseEvent } from './unsent-answers'

export const TITLE = 'Overview board'

/**
 * Keeps a card at about the width of one column, and lets it shrink on a narrow page.
 */
const CELL = 'w-96 max-w-full'
/**
 * Builds a new Response per call. The body has to be null, because the constructor throws when a
 * 204 is given one.
 */
const approves = async () => new Response(null, { status: 204 })
/**
 * Counts back from the moment of the call, so the samples keep their age whenever the gallery is
 * opened. By the rounding of formatRelative, 25 reads '25m ago', 300 reads '5h ago' and 90 reads
 * '2h ago', as 1.5 hours round up.
 */
const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString()
/**
 * Fills in what the samples have in common. `given` is spread last, so it can replace the action,
 * the footer or the id. The id defaults to the category, so two events of one category would need
 * ids of their own.
 */
const event = (given: Pick<PulseEvent, 'category' | 'severity' | 'source' | 'headline'> & Partial<PulseEvent>) => ({
  kind: 'event' as const,
  id: given.category,
  action: { label: 'Review', tone: 'secondary' },
  footer: '2 hours ago',
  ...given,
})

/**
 * The four events have four different severities, and each brings another optional part: metrics,
 * a draft, task tags with a count of further ones, or a plain body. The change in the first
 * follows from its other figures: 412 against 838 is a fall of about 51%. Only that event replaces
 * the default action.
 */
const EVENTS: readonly PulseEvent[] = [
  event({
    category: 'analytics_anomaly',
    severity: 'critical',
    source: 'Website',
    headline: 'Visits to the hall page fell by half',
    action: { label: 'Look into it', tone: 'primary' },
    metrics: [
      { label: 'Visits', value: '412', tone: 'critical' },
      { label: 'Before', value: '838', tone: 'normal' },
      { label: 'Change', value: '-51%', tone: 'critical' },
    ],
  }),
  event({
    category: 'client_question',
    severity: 'medium',
    source: 'Harbour Hall',
    headline: 'Sunniva asks when the panels arrive',
    draftPreview: 'They leave Rotterdam on Thursday, and are with you a week later.',
  }),
  event({
    category: 'call_recap',
    severity: 'low',
    source: 'Museum of Tides',
    headline: 'Two tasks came out of the first call',
    taskTags: [
      { code: 'TID-41', title: 'Send the survey plan' },
      { code: 'TID-42', title: 'Ask for the floor plan' },
    ],
    extraTaskCount: 3,
  }),
  event({
    category: 'churn_risk',
    severity: 'high',
    source: 'Kiyose Library',
    headline: 'Nobody has answered for three weeks',
    body: 'The last two emails were opened, and not answered.',
  }),
]

/** The cards that the app's boards never have data for, and the states that pass too quickly to be seen there. */
export function Section() {
  // The feed appears filled, then empty with a source connected, then empty without one. Team
  // activity goes through the same range: a critical tile, connected without a tile, and not
  // connected. The filled feed has a wider container of its own, while the other samples sit in
  // cells of card width.
  return (
    <BoardFetchProvider value={approves}>
      <Specimen title="Pulse feed">
        <div className="@container w-full max-w-3xl">
          <PulseFeed entries={EVENTS} header={{ anyConnected: true, eventsLabel: '4 events' }} />
        </div>
        <div className={CELL}>
          <PulseFeed entries={[]} header={{ anyConnected: true, eventsLabel: '' }} />
        </div>
        <div className={CELL}>
          <PulseFeed entries={[]} header={{ anyConnected: false, eventsLabel: '' }} />
        </div>
      </Specimen>
      <Specimen title="Decisions">
        <div className={CELL}>
          <RecentDecisionsCard
            initial={[
              {
                id: 'bid',
                urgency: 'urgent',
                title: 'Bid for the Galway tender',
                agentName: 'Tender',
                createdAt: minutesAgo(25),
              },
              {
                id: 'mail',
                urgency: 'normal',
                title: 'Send the follow-up to Pavel',
                agentName: 'Follow-up',
                createdAt: minutesAgo(300),
              },
            ]}
          />
        </div>
        <div className={CELL}>
          <DecisionQueueCard
            items={[
              {
                id: 'email',
                severity: 'high',
                href: '/inbox',
                title: 'Email to Grace about night noise',
                agentName: 'Follow-up',
                actionType: 'send_email',
                createdAt: minutesAgo(90),
                productName: 'Wall panel 40',
              },
            ]}
          />
        </div>
      </Specimen>
      <Specimen title="Team activity">
        <div className={CELL}>
          <TeamActivityCard
            connected
            tile={{
              items: [{ label: '#ostrava', value: '9 days' }],
              badge: { label: '1 red', tone: 'critical' },
              big: '1',
              unit: 'channel red',
            }}
          />
        </div>
        <div className={CELL}>
          <TeamActivityCard connected tile={undefined} />
        </div>
        <div className={CELL}>
          <TeamActivityCard connected={false} tile={undefined} />
        </div>
      </Specimen>
      <Specimen title="A card that is loading, failed, or never sent">
        <div className={CELL}>
          <CardOutline />
        </div>
        <div className={CELL}>
          <CardLoadError label="Clients" />
        </div>
        <div className={CELL}>
          <CardNotSent label="Pulse feed" />
        </div>
        <div className={CELL}>
          <DashboardAiFirstModule state={{ status: 'unavailable' }} />
        </div>
      </Specimen>
    </BoardFetchProvider>
  )
}
