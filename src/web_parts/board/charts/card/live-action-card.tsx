import { type LiveActionCardProps, useA2uiLiveParts } from '../../contract/card-surroundings'
import { A2uiPrintUnsupported } from './card-notes'

/** An action that waits for an answer. Where boards are only read, nobody can give one. */
export function A2uiLiveActionCard(props: LiveActionCardProps) {
  const ActionCard = useA2uiLiveParts()?.ActionCard
  return ActionCard ? <ActionCard {...props} /> : <A2uiPrintUnsupported title={props.fallbackTitle} />
}
