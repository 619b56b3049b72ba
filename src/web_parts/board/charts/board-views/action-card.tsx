/*
 * Draws a board's action card in live mode, with the node's title as fallback.
 */
import type { BoardViewProps } from '../../spec/board-view'
import { A2uiLiveActionCard } from '../card/live-action-card'

export function BoardActionCard({ node }: BoardViewProps<'ActionCard'>) {
  return <A2uiLiveActionCard mode="live" actionId={node.actionId} fallbackTitle={node.title} />
}
