/*
 * Picks the component for a tool card by its type: a question, a suggested link or, for what
 * remains, a proposal. Links are drawn here and the other two are handed on. The memo compares the
 * card by reference, so a caller that builds an equal but new card object causes a render.
 */
import { memo } from 'react'
import type { ChatToolCard, LinkToolCard } from '../../../bridge/chat/chat-tool-card'
import { cx } from '../../shared/cx'
import { AskCard } from './ask/ask-card'
import { CARD_CLASS } from './card-class'
import { LINK_COPY } from './card-copy'
import { ProposalCard } from './proposals/proposal-card'

/** A card keeps its identity while the text around it streams, so it isn't rendered again. */
export const ToolCard = memo(function ToolCard({ card }: { readonly card: ChatToolCard }) {
  if (card.type === 'ask') return <AskCard card={card} />
  return card.type === 'link' ? <SuggestedLink card={card} /> : <ProposalCard card={card} />
})

function SuggestedLink({ card: { label, href, description } }: { readonly card: LinkToolCard }) {
  const text = (
    <>
      <span className="flex gap-2 type-strong">
        <span dir="auto" data-tip-cut className="grow truncate">
          {label}
        </span>
        {href && <span aria-hidden>→</span>}
      </span>
      {description && <span className="line-clamp-2 text-secondary type-caption">{description}</span>}
    </>
  )
  // An empty address counts as none, like null. The arrow in the shared text follows the same
  // test, so it appears only on a card that opens something.
  if (href) {
    return (
      <a
        href={href}
        target="_blank"
        rel="noreferrer noopener"
        className={cx(CARD_CLASS, 'bg-surface transition-colors duration-80 hover:bg-subtle')}
      >
        {text}
      </a>
    )
  }
  // A plain div can't be followed or tabbed to. The tip gives the reason on screen, and the hidden
  // span repeats it for screen readers.
  return (
    <div aria-disabled data-tip={LINK_COPY.noLink} className={cx(CARD_CLASS, 'cursor-not-allowed text-muted')}>
      {text}
      <span className="sr-only">{LINK_COPY.noLink}</span>
    </div>
  )
}
