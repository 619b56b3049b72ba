/*
 * Settles which store, view or attribution model a board shows from the choices stored with it.
 * Each declared control is looked up by its own key, and a choice that is absent or not on offer
 * gives way to a default. The answer also lists what can be chosen, with stores and clients taken
 * from the shop ledger.
 */
import { isRecord } from '../../../src/web_parts/board/contract/bound-answer'
import {
  A2UI_DEFAULT_VIEW,
  A2UI_VIEWS,
  type A2uiControlValues,
  type A2uiViewName,
  TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS,
  TRIPLE_WHALE_DEFAULT_MODEL,
} from '../../../src/web_parts/board/contract/control-values'
import type { DeclaredControl, DeclaredControls } from '../../../src/web_parts/board/contract/declared-controls'
import type { ResolvedControl, ResolvedControls } from '../../../src/web_parts/board/contract/resolved-controls'
import type { PlatformState } from '../state'
import { shopLedger } from './shop-ledger'

/** Resolves the controls that choose among the shop's stores, views and attribution models. */
export function resolveChoices(
  state: PlatformState,
  declared: DeclaredControls,
  values: A2uiControlValues,
): ResolvedControls {
  // Controls of other kinds resolve to null and are left out of the result. A stored value that
  // isn't a record is treated as no choice at all.
  const resolved = Object.entries(declared).flatMap(([key, control]) => {
    const value = values[key]
    const choice = resolveChoice(state, control, isRecord(value) ? value : {})
    return choice ? [[key, choice] as const] : []
  })
  return Object.fromEntries(resolved)
}

function resolveChoice(
  state: PlatformState,
  { kind }: DeclaredControl,
  value: Readonly<Record<string, unknown>>,
): ResolvedControl | null {
  if (kind === 'store') {
    const { stores } = shopLedger(state)
    // An address that matches none of the stores becomes null, the same as when no store was
    // chosen.
    const store = stores.find(({ address }) => address === value.store)?.address ?? null
    const names = Object.fromEntries(stores.map(({ address, label }) => [address, label]))
    return { kind, store, choices: stores.map(({ address }) => address), names }
  }
  if (kind === 'view') {
    const view = A2UI_VIEWS.find((name) => name === value.view) ?? A2UI_DEFAULT_VIEW
    return { kind, view, clients: clientsOf(state, view) }
  }
  if (kind === 'attributionModel') {
    const model = TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS.find((id) => id === value.model) ?? TRIPLE_WHALE_DEFAULT_MODEL
    return { kind, model, choices: [...TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS] }
  }
  return null
}

/** Every client with a store sends e-mails. Some send them without one. */
function clientsOf(state: PlatformState, view: A2uiViewName) {
  const { stores, emailsOnly } = shopLedger(state)
  const shown = view === 'retention' || view === 'all' ? [...stores, ...emailsOnly] : stores
  // Keyed by client id, so a client with two stores appears once, in the place of the first.
  return [...new Map(shown.map(({ client: { id, name } }) => [id, { id, name }])).values()]
}
