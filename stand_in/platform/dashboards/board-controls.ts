/*
 * Prepares what the app's own control resolver needs to know about the shop, and works out which
 * account a source should read. `bindPage` calls the first function once for a page and the second
 * for each read, with the controls that the read follows. Stores and clients come from the shop
 * ledger, so the choices on offer match the data that exists.
 */
import { A2UI_ALL_CLIENTS, type A2uiControlValues } from '../../../src/web_parts/board/contract/control-values'
import type { DeclaredControls } from '../../../src/web_parts/board/contract/declared-controls'
import type { ResolvedControls } from '../../../src/web_parts/board/contract/resolved-controls'
import { resolveA2uiControls } from '../../../src/web_parts/board/controls/resolution/resolve-controls'
import { A2UI_SOURCE_ROWS } from '../../../src/web_parts/board/controls/source-rows'
import { combinesAccounts, leafAccountParam } from '../../../src/web_parts/board/data/registry/source-follows'
import type { PlatformState } from '../state'
import { type ShopStore, sellsInOneCurrency, shopLedger } from './shop/shop-ledger'

/** What a board is drawn with, for the choices that are stored with its page. */
export function resolveBoardControls(
  state: PlatformState,
  declared: DeclaredControls | undefined,
  values: A2uiControlValues,
  today: string,
): ResolvedControls {
  const { stores, emailsOnly } = shopLedger(state)
  const idsOf = (of: readonly ShopStore[]) => new Set(of.map(({ client }) => client.id))
  const withStore = idsOf(stores)
  // A store that doesn't sell in one currency doesn't count here. A client with just such a store
  // has `hasStore` true and `hasKlaviyo` false, unless it is also among `emailsOnly`.
  const withKlaviyo = idsOf([...stores.filter(sellsInOneCurrency), ...emailsOnly])
  const everybody = [...stores, ...emailsOnly].map(({ client: { id, name } }) => [id, { id, name }] as const)
  const clients = [...new Map(everybody).values()]
  // Looks through the values of all controls, whatever their keys, for one with a `client`. If
  // several have one, the first counts.
  const asked = Object.values(values).flatMap((value) =>
    value !== null && typeof value === 'object' && 'client' in value ? [value.client] : [],
  )
  // With no stored client, `all` is true and this is null. With an id that matches nobody, `all`
  // is false and this is still null, so the resolver can tell the two apart.
  const picked = clients.find(({ id }) => id === asked[0]) ?? null
  const resolved = resolveA2uiControls(declared, values, today, {
    storeChoices: stores.map(({ address }) => address),
    storeNames: Object.fromEntries(stores.map(({ address, label }) => [address, label])),
    client: { all: asked.length === 0 || asked[0] === A2UI_ALL_CLIENTS, picked, choices: clients },
    viewRoster: clients.map((client) => ({
      ...client,
      hasStore: withStore.has(client.id),
      hasKlaviyo: withKlaviyo.has(client.id),
    })),
    sourceEnabled: true,
    sourceGroups: [...new Set(Object.values(A2UI_SOURCE_ROWS).map(({ group }) => group))],
    now: state.now(),
  })
  // Choices that can't be resolved stop the whole page, before any source is read.
  if (!resolved.ok) throw new Error(resolved.error)
  return resolved.controls
}

/** The account that an entry reads. Sources that can't combine accounts read the first one. */
export function accountParams(source: string, followed: ResolvedControls): Readonly<Record<string, string>> {
  const named = Object.values(followed).flatMap((control) => {
    const param = control.kind === 'account' && leafAccountParam(source, control.connectorType)
    if (!param) return []
    // With no account chosen, a source that combines accounts gets no param. Another source with
    // choices "a" and "b" gets "a", and with no choices it gets no param either.
    const account = control.account ?? (combinesAccounts(source) ? undefined : control.choices[0]?.value)
    return account === undefined ? [] : [[param, account] as const]
  })
  return Object.fromEntries(named)
}
