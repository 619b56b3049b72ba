/*
 * Draws one store's card from texts that are already worked out: revenue and its change, an e-mail
 * or conversion figure beside it, then notes and a trend. A store that can switch the board is
 * drawn as a button, another as a plain list item, and both share `CardBody`. No state is held
 * here; whether the card is shown, busy or held back arrives through `pick`.
 */
import type { ReactNode } from 'react'
import { heldBack } from '../../../../renderer/shared/controls/held-back'
import { cx } from '../../../../renderer/shared/cx'
import { FoundationSpinner } from '../../../kit/controls/foundation-spinner'
import { A2uiCompactDelta } from '../../charts/changes/comparison'
import type { A2uiBenchmarkKind } from '../../contract/control-values'
import type { ShopifyStoreCard } from '../../data/shopify/store-cards'
import { SourceAccessNoteLine } from '../../data/sources/source-access-note-line'
import { ACCOUNT_CARD_CLASS, AccountCardFigures, AccountCardHead, ClientCardFigure } from '../clients/account-card'
import { KLAVIYO_CLIENT_CARD_OWNED_LABEL, KlaviyoChange } from '../clients/client-cards'
import { A2uiStoreCardTrend } from '../nodes/store-card-trend'
import { conciseChange, type StoreKlaviyoFigure } from './store-card-plan'

const STORE_CARDS_BUSY = 'Loading this store'
const STORE_CARDS_SHOWN_MARK = 'Shown'
const SHOPIFY_STORE_CARD_NOT_SYNCED = 'This store hasn’t sold anything yet.'

type StorePick = {
  readonly isShown: boolean
  readonly isBusy: boolean
  /**
   * Null lets the button act; a text holds it back and says why.
   */
  readonly disabledReason: string | null
  readonly onPick: () => void
}

type StoreCardProps = {
  readonly card: ShopifyStoreCard
  /** For a card that switches the board to its store. */
  readonly pick: StorePick | null
  readonly klaviyo: StoreKlaviyoFigure | null
  readonly benchmark: A2uiBenchmarkKind | undefined
  readonly concise: boolean
}

export function StoreCard({ pick, ...card }: StoreCardProps) {
  const body = <CardBody {...card} shown={pick?.isShown ?? false} busy={pick?.isBusy ?? false} />
  if (!pick) return <li className={ACCOUNT_CARD_CLASS}>{body}</li>
  // The list item takes three rows of the outer grid and passes them on as a subgrid, to match the
  // three parts that `CardBody` returns. `aria-busy` is left out altogether when the card isn't
  // waiting.
  return (
    <li className="row-span-3 grid min-w-0 grid-rows-subgrid gap-y-2">
      <button
        type="button"
        aria-pressed={pick.isShown}
        aria-busy={pick.isBusy || undefined}
        onClick={pick.onPick}
        className={cx(ACCOUNT_CARD_CLASS, 'usable:hover:border-edge unusable:cursor-default chosen:border-primary')}
        {...heldBack(pick.disabledReason)}
      >
        {body}
      </button>
    </li>
  )
}

type CardBodyProps = Omit<StoreCardProps, 'pick'> & { readonly shown: boolean; readonly busy: boolean }

function CardBody({ card, shown, busy, klaviyo, benchmark, concise }: CardBodyProps) {
  const { label, addressLine, sales, compactSales, change, conversion, salesMissing, emptyCaption } = card
  // Busy comes before shown: pressing the shown card to go back to all stores puts the spinner in
  // place of "Shown".
  const mark = busy ? (
    <FoundationSpinner size="sm" label={STORE_CARDS_BUSY} />
  ) : (
    shown && <span className="text-accent type-caption">{STORE_CARDS_SHOWN_MARK}</span>
  )
  // The e-mail figure takes the place of conversion, so a card never has both. An access note
  // likewise replaces the plain note. Revenue falls from the compact text to the full one and then
  // to a dash, which keeps the figure's place when sales are unknown.
  return (
    <>
      <AccountCardHead
        connectors={klaviyo ? ['shopify', 'klaviyo'] : ['shopify']}
        name={label}
        line={addressLine}
        trailing={mark}
      />
      <AccountCardFigures>
        <ClientCardFigure
          cell={{ text: null, change: null, tooltip: null }}
          compactText={compactSales ?? sales ?? '—'}
          label="Revenue"
        >
          <ShopifyChange change={change} concise={concise} />
        </ClientCardFigure>
        {klaviyo ? (
          <KlaviyoFigure figure={klaviyo} benchmark={benchmark} />
        ) : (
          <ClientCardFigure cell={{ text: conversion, change: null, tooltip: null }} label="Conversion" align="end" />
        )}
      </AccountCardFigures>
      <div className="grid min-w-0 content-start gap-1">
        {klaviyo?.access ? (
          <SourceAccessNoteLine note={klaviyo.access} size="caption" />
        ) : (
          klaviyo?.note && <Caption>{klaviyo.note}</Caption>
        )}
        {salesMissing === 'not_synced' && <Caption>{SHOPIFY_STORE_CARD_NOT_SYNCED}</Caption>}
        {card.trend && <A2uiStoreCardTrend series={card.trend} seriesIndex={card.seriesIndex} showZero />}
        {emptyCaption && <Caption>{emptyCaption}</Caption>}
      </div>
    </>
  )
}

function Caption({ children }: { readonly children: ReactNode }) {
  return <p className="text-muted type-caption">{children}</p>
}

type KlaviyoFigureProps = { readonly figure: StoreKlaviyoFigure; readonly benchmark: A2uiBenchmarkKind | undefined }

function KlaviyoFigure({ figure: { text, label, change, owned }, benchmark }: KlaviyoFigureProps) {
  // Without an owned share this stays null or empty, and the hidden text is left out. The share is
  // repeated there because the tip sits on a plain div that can't take focus.
  const share = owned && `${KLAVIYO_CLIENT_CARD_OWNED_LABEL} ${owned}`
  return (
    <div data-tip={share ?? undefined} className="grid min-w-0 justify-items-end text-right">
      <ClientCardFigure
        cell={{ text: null, change: null, tooltip: null }}
        compactText={text ?? '—'}
        label={label}
        align="end"
      />
      <KlaviyoChange change={change} benchmark={benchmark} />
      {share && <span className="sr-only">{share}</span>}
    </div>
  )
}

type ShopifyChangeProps = { readonly change: string; readonly concise: boolean }

/** The change of a store's revenue. Its whole sentence is in the tooltip. */
function ShopifyChange({ change, concise }: ShopifyChangeProps) {
  if (!concise) return <p className="text-muted type-caption">{change}</p>
  // The arrow in the shortened sentence is the only sign of direction here, so `conciseChange`
  // must leave it at the start.
  const text = conciseChange(change)
  const isRise = text.startsWith('▲ ')
  if (isRise || text.startsWith('▼ ')) {
    // "▲ +12.5% vs prior" becomes direction up and the text "+12.5% vs prior", since two
    // characters, arrow and space, are cut off. A rise counts as good and a fall as bad, which
    // suits revenue. The full sentence is still what is spoken.
    return (
      <A2uiCompactDelta
        direction={isRise ? 'up' : 'down'}
        valence={isRise ? 'good' : 'bad'}
        text={text.slice(2)}
        spoken={change}
        title={change}
      />
    )
  }
  // Flat and missing changes end here. "→ 0.0% vs last year" comes back unchanged and needs no
  // tip, while "— vs last year" keeps "No data for last year." in its tip. The short text is
  // hidden from screen readers so that the change isn't read twice.
  return (
    <p data-tip={text === change ? undefined : change} className="text-muted type-caption">
      <span aria-hidden>{text}</span>
      <span className="sr-only">{change}</span>
    </p>
  )
}
