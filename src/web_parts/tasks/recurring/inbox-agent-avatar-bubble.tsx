/*
 * Draws the small round picture that stands for an agent in a schedule row. An agent with an
 * avatar gets its photo, with the initials of its name as the fallback, and one without gets the
 * VemraMark. Both share BUBBLE_CLASS, so rows line up whichever is drawn.
 */
import { cx } from '../../../renderer/shared/cx'
import { nameInitials } from '../../../renderer/shared/faces/name-initials'
import { PersonPhoto } from '../../../renderer/shared/faces/person-photo'
import { VemraMark } from '../../../renderer/shared/icons/vemra-logo'
import { getAgentAvatarSrc } from '../../kit/faces/agent-avatars'
import type { AgentSchedule } from './recurring-read'

/**
 * Tailwind finds classes by scanning the source, so each name is spelled out whole here. The keys
 * double as the allowed values of dotTone.
 */
const DOT_TONE_CLASS = { success: 'bg-success', warning: 'bg-warning', neutral: 'bg-edge' }
const BUBBLE_CLASS =
  'relative inline-grid size-7 shrink-0 place-items-center rounded-full border border-divider bg-subtle text-secondary type-caption'

type BubbleProps = {
  readonly agentName: string
  readonly agentAvatar?: AgentSchedule['agentAvatar']
  readonly dotTone?: keyof typeof DOT_TONE_CLASS
}

/** An agent's round picture. It is hidden from screen readers: put the name beside it. */
export function InboxAgentAvatarBubble({ agentName, agentAvatar, dotTone }: BubbleProps) {
  const initials = nameInitials(agentName)
  return (
    <span aria-hidden className={BUBBLE_CLASS}>
      <PersonPhoto picture={agentAvatar && getAgentAvatarSrc(agentAvatar)} fallback={initials} />
      {dotTone && (
        <span
          className={cx(
            'absolute -right-0.5 -bottom-0.5 size-2.5 rounded-full border-2 border-surface',
            DOT_TONE_CLASS[dotTone],
          )}
        />
      )}
    </span>
  )
}

/** The agent's picture, or the product's mark for one that is Vemra itself. */
export function RecurringTaskAvatar({ item }: { readonly item: AgentSchedule }) {
  // What decides is whether there is an avatar, not the agent's name. recurring-read turns a
  // malformed avatar into undefined, so that agent gets the mark too.
  if (item.agentAvatar) return <InboxAgentAvatarBubble agentName={item.agentName} agentAvatar={item.agentAvatar} />
  return (
    <span aria-hidden className={BUBBLE_CLASS}>
      <VemraMark small />
    </span>
  )
}
