/*
 * Picks the component for one overview card by its template key and hands it the data it needs.
 * Most kinds wait on an answer of their own, so they sit in a boundary that opens with the value
 * and is given a label for the card. Folders and lists are drawn straight from the source tree,
 * with no answer to wait for. A key that isn't known here still gets a card, with a text in place
 * of content.
 */
import type { BoardAnswer } from './board-answer'
import { AgencySopSowCard } from './cards/agency-sop-sow-card'
import { AnomalyFeedList } from './cards/anomaly-feed-list'
import { DecisionQueueCard } from './cards/decision-queue-card'
import { PulseFeed } from './cards/pulse-feed'
import { RecentChatsCard } from './cards/recent-chats-card'
import { RecentDecisionsCard } from './cards/recent-decisions-card'
import { SourceFoldersCard } from './cards/source-folders-card'
import { SourceListsCard } from './cards/source-lists-card'
import { SourceWorkloadByStatusCard } from './cards/source-workload-card'
import { TeamActivityCard } from './cards/team-activity-card'
import { type CardsData, type FixedCard, readStringConfig, type SourceTree } from './fixed-cards-draw'
import { BoardCardBoundary } from './frame/board-answer-gate'
import { DashboardCardChrome } from './frame/dashboard-card-chrome'
import type { ActivityTiles } from './unsent-answers'

/**
 * Template keys are data, so one can arrive that this switch has no case for.
 */
const UNKNOWN_CARD = {
  title: 'Unknown card',
  text: 'This card type isn’t supported by your current app version. Try refreshing.',
}

/** They title a card that has failed. */
const CARD_LABELS: ReadonlyMap<string, string> = new Map([
  ['anomaly_feed', 'Anomaly feed'],
  ['team_activity', 'Team activity'],
  ['recent_decisions', 'Recent decisions'],
  ['decision_queue', 'Decision queue'],
  ['recent_chats', 'Recent chats'],
  ['pulse_feed', 'Pulse feed'],
  ['sops', 'SOPs'],
  ['sows', 'SOWs'],
  ['workload_by_status', 'Workload by status'],
])

/**
 * `data` holds one answer for each gated kind, apart from team activity, which reads `tiles`.
 * `seriesFromBoardTheme` matters to the workload card alone.
 */
type CardRendererProps = {
  readonly card: FixedCard
  readonly data: CardsData
  readonly sourceTree: SourceTree
  readonly connectedSourceIds: ReadonlySet<string>
  readonly tiles: BoardAnswer<ActivityTiles>
  readonly seriesFromBoardTheme?: boolean
}

/** One card, by its template key. */
export function CardRenderer(props: CardRendererProps) {
  const { card, data, sourceTree, connectedSourceIds, tiles, seriesFromBoardTheme = false } = props
  // Each key that reaches a boundary below has an entry in `CARD_LABELS`. A new gated card needs
  // one too, or it would be titled "Card" when it fails.
  const label = CARD_LABELS.get(card.templateKey) ?? 'Card'
  // Read for every card, but used just by folders, lists and workload.
  const spaceId = readStringConfig(card, 'spaceId')
  switch (card.templateKey) {
    case 'anomaly_feed':
      return (
        <BoardCardBoundary answer={data.anomalyFeed} label={label}>
          {(items) => <AnomalyFeedList items={items} />}
        </BoardCardBoundary>
      )
    case 'team_activity':
      // The connection is looked up apart from the tile, so the card gets both and can tell a
      // source that isn't connected from one with nothing to show.
      return (
        <BoardCardBoundary answer={tiles} label={label}>
          {({ slack }) => <TeamActivityCard connected={connectedSourceIds.has('slack')} tile={slack} />}
        </BoardCardBoundary>
      )
    case 'recent_decisions':
      return (
        <BoardCardBoundary answer={data.recentDecisions} label={label}>
          {(decisions) => <RecentDecisionsCard initial={decisions} />}
        </BoardCardBoundary>
      )
    case 'decision_queue':
      return (
        <BoardCardBoundary answer={data.decisionQueue} label={label}>
          {(items) => <DecisionQueueCard items={items} />}
        </BoardCardBoundary>
      )
    case 'recent_chats':
      return (
        <BoardCardBoundary answer={data.recentChats} label={label}>
          {(threads) => <RecentChatsCard threads={threads} />}
        </BoardCardBoundary>
      )
    case 'pulse_feed':
      return (
        <BoardCardBoundary answer={data.pulseFeed} label={label}>
          {(feed) => <PulseFeed {...feed} />}
        </BoardCardBoundary>
      )
    case 'sops':
    // The two kinds share a component. Their template keys are also the names of their answers in
    // `data`, so `sops` reads `data.sops`, while the component takes the singular `sop`.
    case 'sows': {
      const kind = card.templateKey === 'sops' ? 'sop' : 'sow'
      return (
        <BoardCardBoundary answer={data[card.templateKey]} label={label}>
          {(documents) => <AgencySopSowCard kind={kind} documents={documents} />}
        </BoardCardBoundary>
      )
    }
    case 'folders':
      return <SourceFoldersCard sourceTree={sourceTree} spaceId={spaceId} />
    case 'lists': {
      // Both ids come from the card's own config and narrow the list beside `spaceId`.
      const [folderId, listId] = [readStringConfig(card, 'folderId'), readStringConfig(card, 'listId')]
      return <SourceListsCard sourceTree={sourceTree} spaceId={spaceId} folderId={folderId} listId={listId} />
    }
    case 'workload_by_status':
      // The answer covers the workload by space, and the card gets `spaceId` beside it to find its
      // part. One answer can so serve several workload cards.
      return (
        <BoardCardBoundary answer={data.workloadBySpaceId} label={label}>
          {(workloadBySpaceId) => (
            <SourceWorkloadByStatusCard {...{ sourceTree, workloadBySpaceId, spaceId, seriesFromBoardTheme }} />
          )}
        </BoardCardBoundary>
      )
    // The count of 0 is there for the frame, which is given one by the other cards too.
    default:
      return (
        <DashboardCardChrome title={UNKNOWN_CARD.title} count={0}>
          <p className="text-pretty text-secondary type-caption">{UNKNOWN_CARD.text}</p>
        </DashboardCardChrome>
      )
  }
}
