/*
 * Lays out an agency's stores as a grid of cards, and lets a press switch the board's store
 * control. The plan comes first, and the e-mail figures and the extra client cards are both worked
 * out from its cards. A press changes no card data itself: it notes what was asked, calls
 * `setControl`, and waits for the board to pass down a choice with another `drawn` object. Only
 * that wait is kept as state here.
 */
import { ArrowLeft } from 'lucide-react'
import { useMemo, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { useA2uiBoard } from '../../contract/board-context'
import type { StoreCardsChoice } from '../../controls/card-choices'
import type { StoreCardsKlaviyo } from '../../controls/view-choices'
import type { ShopifyStoreCard } from '../../data/shopify/store-cards'
import { A2uiKlaviyoClientCard } from '../clients/client-cards'
import { StoreCard } from './store-card'
import { storeCardKlaviyoFigures, storeCardKlaviyoOnlyClients, webShopifyStoreCards } from './store-card-plan'

const STORE_CARDS_HINT = 'The store is chosen in Vemra on the web.'
const STORE_CARDS_PICK_HINT = 'Choose a store to see the whole board for it.'
const STORE_CARDS_ALL_STORES = 'All stores'
const SHOPIFY_STORE_CARDS_WITHHELD = 'Sales by store aren’t shown in a shared view.'
const SHOPIFY_STORE_CARDS_EMPTY = 'No store is connected yet.'

const STORE_CARDS_GRID_CLASS = 'grid grid-cols-1 gap-2 @md:grid-cols-2 @3xl:grid-cols-3 @5xl:grid-cols-4'
/** With e-mails, each card has more to say. */
const COMBINED_STORE_CARDS_GRID_CLASS = 'grid grid-cols-1 gap-2 @xl:grid-cols-2 @4xl:grid-cols-3'

/**
 * One shared array keeps the same identity between renders; a new [] each time would make the
 * memos that depend on `cards` run again.
 */
const NO_CARDS: readonly ShopifyStoreCard[] = []

/** What the board was asked for, and the control that it was drawn with then. */
type PendingPick = { readonly store: string | null; readonly drawn: StoreCardsChoice['drawn'] }

type A2uiStoreCardsProps = {
  readonly title: string
  readonly source: string
  readonly data: unknown
  /** The board's store control. */
  readonly choice: StoreCardsChoice | null
  /** The e-mail revenue to show beside the stores' own. */
  readonly klaviyo: StoreCardsKlaviyo | null
  readonly withheld?: boolean
  readonly concise?: boolean
}

/** One card for each store of an agency, and for the clients that have e-mails alone. */
export function A2uiStoreCards(props: A2uiStoreCardsProps) {
  const { title, source, data, choice, klaviyo, withheld = false, concise = true } = props
  const { setControl, readOnly } = useA2uiBoard()
  const [pending, setPending] = useState<PendingPick | null>(null)
  const plan = useMemo(
    () => (withheld ? ({ kind: 'withheld' } as const) : webShopifyStoreCards(source, data)),
    [withheld, source, data],
  )
  const cards = plan.kind === 'cards' ? plan.cards : NO_CARDS
  // Null without e-mail data, and each store card then shows its conversion instead.
  const figures = useMemo(
    () => (klaviyo ? storeCardKlaviyoFigures(cards, klaviyo.source, klaviyo.data) : null),
    [cards, klaviyo],
  )
  const clients = useMemo(
    () => (klaviyo ? storeCardKlaviyoOnlyClients(cards, klaviyo.source, klaviyo.data) : []),
    [cards, klaviyo],
  )

  const shown = choice?.shown ?? null
  // `shown` holds an address and not a card id. If no card has that address, the address itself
  // serves as the name.
  const shownName = cards.find(({ address }) => shown !== null && address === shown)?.label ?? shown
  // Compared by identity: the wait is over as soon as the board passes another `drawn` object, so
  // `pending` needn't be cleared.
  const isPending = pending !== null && pending.drawn === choice?.drawn
  // Going back to all stores asks for null, and no card stands for that. With Hall shown, the
  // spinner therefore stays on Hall until the board has changed.
  const busy = isPending ? (pending.store ?? shown) : null
  // A card can be pressed only if the control offers its address. Stores without an address, or a
  // board without the control, get plain cards.
  const isPickable = (address: string | null) => address !== null && choice?.choices.includes(address) === true
  const isClickable = cards.some(({ address }) => isPickable(address))
  const hint = readOnly ? STORE_CARDS_HINT : STORE_CARDS_PICK_HINT
  const blockTitle = storeCardsTitle(title, shownName)

  function pick(store: string | null) {
    if (!choice || readOnly) return // Nothing would ever end the wait.
    setPending({ store, drawn: choice.drawn })
    // Null clears the control, which brings back all stores.
    setControl(choice.controlKey, store === null ? null : { store })
  }

  // Client cards count as well: an agency with no store but some e-mail clients still gets a list.
  const isEmpty = cards.length === 0 && clients.length === 0
  // In the concise look the heading row is hidden from sight until a store is chosen, when its way
  // back must be seen; the hint moves to the list's label and tip. Withheld is tested before
  // empty, because a withheld plan has no cards either and would otherwise read as if no store
  // were connected.
  return (
    <div className="@container grid min-w-0 gap-2">
      <div className={cx('flex flex-wrap items-center gap-2', concise && shown === null && 'sr-only')}>
        {shown !== null && (
          <FoundationButton size="sm" disabledReason={readOnly ? STORE_CARDS_HINT : null} onClick={() => pick(null)}>
            <ArrowLeft aria-hidden size={14} strokeWidth={1.5} />
            {STORE_CARDS_ALL_STORES}
          </FoundationButton>
        )}
        <p className={concise || shown === null ? 'sr-only' : 'type-heading'}>{blockTitle}</p>
        {isClickable && !concise && <p className="text-muted type-caption">{hint}</p>}
      </div>
      {plan.kind === 'withheld' ? (
        <p className="text-muted">{SHOPIFY_STORE_CARDS_WITHHELD}</p>
      ) : isEmpty ? (
        <p className="text-muted">{plan.kind === 'none' ? 'No data.' : SHOPIFY_STORE_CARDS_EMPTY}</p>
      ) : (
        <ul
          aria-label={concise && isClickable ? `${blockTitle}. ${hint}` : blockTitle}
          data-tip={concise && isClickable ? hint : undefined}
          className={klaviyo ? COMBINED_STORE_CARDS_GRID_CLASS : STORE_CARDS_GRID_CLASS}
        >
          {cards.map((card) => {
            const { address } = card
            return (
              <StoreCard
                key={card.id}
                card={card}
                pick={
                  isPickable(address)
                    ? {
                        isShown: address === shown,
                        isBusy: busy !== null && address === busy,
                        disabledReason: readOnly ? STORE_CARDS_HINT : null,
                        // Pressing the card that is shown already works as a toggle and returns to
                        // all stores.
                        onPick: () => pick(address === shown ? null : address),
                      }
                    : null
                }
                klaviyo={figures?.get(card.id) ?? null}
                benchmark={klaviyo?.benchmark}
                concise={concise}
              />
            )
          })}
          {clients.map((client) => (
            <A2uiKlaviyoClientCard key={client.id} card={client} benchmark={klaviyo?.benchmark} />
          ))}
        </ul>
      )}
      {plan.kind === 'cards' &&
        plan.notes.map((note) => (
          <p key={note} className="text-muted type-caption">
            {note}
          </p>
        ))}
    </div>
  )
}

function storeCardsTitle(title: string, shownName: string | null): string {
  // With Hall chosen, "Stores" reads "Stores: Hall"; without a name the title stands alone.
  return shownName ? `${title}: ${shownName}` : title
}
