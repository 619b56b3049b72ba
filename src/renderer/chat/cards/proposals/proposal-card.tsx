/*
 * Picks how a proposal's tool card looks in the chat log, going by its state. A staged card
 * becomes a ProposalLive that is decided in place or, where useDraftPanel gives a panel, a
 * ProposalLine that leaves the deciding to that panel. A card that still needs a folder goes to
 * DecksChoiceCard, and refused and pending ones are frames without buttons.
 */
import type { ProposalToolCard, StagedCard } from '../../../../bridge/chat/chat-tool-card'
import { Button } from '../../../shared/controls/button'
import { CHAT_COPY } from '../../chat-copy'
import { type DraftPanelRecord, useDraftPanel } from '../../draft/use-draft'
import { DecksChoiceCard } from './decks-choice-card'
import { PROPOSAL_COPY, PROPOSAL_STATUS_WORDS } from './proposal-copy'
import { ProposalFrame } from './proposal-frame'
import { ProposalLive } from './proposal-live'

/** A proposal in the log. Beside a draft panel, a staged one is only a line that brings it into the panel. */
export function ProposalCard({ card }: { readonly card: ProposalToolCard }) {
  const panel = useDraftPanel()
  switch (card.state) {
    case 'staged':
      return panel ? <ProposalLine card={card} panel={panel} /> : <ProposalLive card={card} />
    case 'choose-folder':
      return <DecksChoiceCard label={card.label} decks={card.decks} />
    case 'refused':
      return (
        <ProposalFrame label={PROPOSAL_COPY.refusedLabel} pill={PROPOSAL_COPY.blocked} inactive>
          <div dir="auto">
            <p className="type-strong">{card.title}</p>
            <p className="type-caption">{card.error ?? PROPOSAL_COPY.refusedFallback}</p>
          </div>
        </ProposalFrame>
      )
    case 'pending':
      return (
        <ProposalFrame label={card.label} pill={PROPOSAL_COPY.pending} inactive>
          <p dir="auto" className="type-caption">
            {card.title}
          </p>
        </ProposalFrame>
      )
  }
}

function ProposalLine({ card, panel }: { readonly card: StagedCard; readonly panel: DraftPanelRecord }) {
  // The panel reports a status once it has read the proposal; until then there is no entry.
  const status = panel.statuses.get(card.actionId) ?? 'unknown'
  // PROPOSAL_STATUS_WORDS has no word for 'unknown', so it must be caught before the lookup. A
  // pending proposal keeps its own label, while an applied one reads "Created · " and its title.
  const word = status === 'pending' || status === 'unknown' ? card.label : PROPOSAL_STATUS_WORDS[status]
  // Both must hold: the panel is open, and on this very proposal.
  const isShown = panel.open && panel.shown === card.actionId
  return (
    <div className="flex items-center justify-center gap-2 @max-md/log:py-1">
      <p className="wrap-anywhere line-clamp-3 text-muted type-caption @max-md/log:grow">
        {word} · {card.title}
      </p>
      <Button
        variant="quiet"
        size="small"
        aria-pressed={isShown}
        // As a tip: the visible label has to stay a part of the button's name, for those who say it aloud.
        data-tip={isShown ? CHAT_COPY.draftShown : undefined}
        aria-label={CHAT_COPY.viewDraftOf(card.title)}
        onClick={() => panel.show(card.actionId)}
      >
        {CHAT_COPY.viewDraft}
      </Button>
    </div>
  )
}
