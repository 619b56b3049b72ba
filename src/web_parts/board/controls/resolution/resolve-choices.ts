/*
 * Resolves the controls whose value is a pick from a list: filter, store, client, view, source,
 * account and attribution model. Each resolver takes the control's key and the raw value, and
 * gives either a control ready to draw or a refusal that quotes the key. `null` means that nothing
 * was picked and leads to a default or to no narrowing. Other values are read through `textIn`, so
 * one of the wrong shape ends in a refusal and not in an exception.
 */
import { isRecord } from '../../contract/bound-answer'
import {
  A2UI_ALL_CLIENTS,
  A2UI_DEFAULT_SOURCE,
  A2UI_DEFAULT_VIEW,
  A2UI_SOURCES,
  A2UI_VIEWS,
  type A2uiViewName,
  TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS,
  TRIPLE_WHALE_DEFAULT_MODEL,
} from '../../contract/control-values'
import type { DeclaredControl } from '../../contract/declared-controls'
import type { ResolvedControl } from '../../contract/resolved-controls'
import { quotedList } from '../../data/datasets/dataset-cells'
import { a2uiSourceChoices } from '../source-rows'

export type Resolution =
  { readonly ok: true; readonly control: ResolvedControl } | { readonly ok: false; readonly error: string }

type NamedClient = { readonly id: string; readonly name: string }

/** For whom the board is drawn. */
export type ClientDraw = {
  /**
   * Outranks `picked` when both are given.
   */
  readonly all?: boolean
  readonly picked?: NamedClient | null
  readonly choices?: readonly NamedClient[] | null
}

export type ViewRosterClient = NamedClient & { readonly hasStore: boolean; readonly hasKlaviyo: boolean }

/**
 * Picks the declaration of one kind out of the union, so that a resolver sees the fields of its
 * own kind.
 */
type Declared<Kind extends DeclaredControl['kind']> = Extract<DeclaredControl, { kind: Kind }>

/**
 * Typed as the bare failure and not as `Resolution`, so `resolveA2uiControls` can return it as its
 * own result too.
 */
export function refused(error: string): { readonly ok: false; readonly error: string } {
  return { ok: false, error }
}

function resolved(control: ResolvedControl): Resolution {
  return { ok: true, control }
}

/** The text that a value holds under its one key. */
function textIn(value: unknown, key: string): string | null {
  const text = isRecord(value) ? value[key] : null
  return typeof text === 'string' ? text : null
}

export function resolveFilter(key: string, { dimension, choices }: Declared<'filter'>, value: unknown): Resolution {
  if (value === null) return resolved({ kind: 'filter', dimension, value: null })
  const choice = textIn(value, 'choice')
  if (choice === null) {
    return refused(`control "${key}" is a filter — its value must be {choice} naming one of its choices`)
  }
  // The match is exact, including upper and lower case.
  return choices.includes(choice)
    ? resolved({ kind: 'filter', dimension, value: choice })
    : refused(`control "${key}" offers no choice "${choice}" — pick one of: ${quotedList(choices)}`)
}

export function resolveStore(
  key: string,
  offered: readonly string[] | null,
  names: Readonly<Record<string, string>> | undefined,
  value: unknown,
): Resolution {
  // `null` means that no narrowing is possible here. An empty list stays a list, and then each
  // named store is refused as not offered.
  const choices = offered && [...offered]
  const drawn = { kind: 'store', choices, ...(choices && names && { names }) } as const
  if (value === null) return resolved({ ...drawn, store: null })
  const store = textIn(value, 'store')
  if (store === null) {
    return refused(
      `control "${key}" is a store choice — its value must be {store} naming one of the shops it offers, or no value for all stores`,
    )
  }
  // Comes after the shape check, so a malformed value gets the message about its shape. No value
  // at all has already passed as all stores.
  if (!choices) return refused(`control "${key}" cannot be narrowed to one store in this view`)
  return choices.includes(store)
    ? resolved({ ...drawn, store })
    : refused(
        `control "${key}" offers no store "${store}" — pick one of the shops it offers, or no value for all stores`,
      )
}

/** The draw decides about the client. A value only has to agree. */
export function resolveClient(
  key: string,
  { all = false, picked = null, choices = null }: ClientDraw,
  value: unknown,
): Resolution {
  // Stays `null` when the board is drawn for nobody in particular. No text equals `null`, so any
  // client named in the value is then refused.
  const drawn = all ? A2UI_ALL_CLIENTS : (picked?.id ?? null)
  if (value !== null) {
    const client = textIn(value, 'client')
    if (client === null) {
      return refused(
        `control "${key}" is a client choice — its value must be {client} naming one of the clients it offers`,
      )
    }
    // Compared with the draw and not with `choices`: a board drawn for `c1` refuses `c2` even if
    // `c2` is listed.
    if (client !== drawn) return refused(`control "${key}" offers no client "${client}"`)
  }
  const name = all ? null : (picked?.name ?? null)
  return resolved({ kind: 'client', client: drawn, name, choices: choices && [...choices] })
}

/**
 * A client with a store but no Klaviyo counts for `cro` and `all`, but not for `retention` or
 * `dual`. One with both counts for all four.
 */
const SHOWS_CLIENT: Readonly<Record<A2uiViewName, (client: ViewRosterClient) => boolean>> = {
  cro: ({ hasStore }) => hasStore,
  retention: ({ hasKlaviyo }) => hasKlaviyo,
  dual: ({ hasStore, hasKlaviyo }) => hasStore && hasKlaviyo,
  all: ({ hasStore, hasKlaviyo }) => hasStore || hasKlaviyo,
}

function a2uiViewClients(view: A2uiViewName, roster: readonly ViewRosterClient[]): NamedClient[] {
  // The two flags are dropped here, so the resolved control carries just ids and names.
  return roster.filter(SHOWS_CLIENT[view]).map(({ id, name }) => ({ id, name }))
}

export function resolveView(
  key: string,
  roster: readonly ViewRosterClient[] | null,
  withheld: boolean,
  value: unknown,
): Resolution {
  // `textIn` gives `null` for a malformed value, which matches no view, so `find` ends in
  // `undefined` and the value is refused.
  const view = value === null ? A2UI_DEFAULT_VIEW : A2UI_VIEWS.find((name) => name === textIn(value, 'view'))
  if (!view) {
    return refused(`control "${key}" is a view switch — its value must be {view}: one of ${quotedList(A2UI_VIEWS)}`)
  }
  // A valid pick is overridden here, and the clients are left out. A malformed one has already
  // been refused above.
  if (withheld) return resolved({ kind: 'view', view: 'all', clients: null, withheld })
  // A roster of `null` stays `null`, which keeps "couldn't be read" apart from an empty list of
  // clients.
  return resolved({ kind: 'view', view, clients: roster && a2uiViewClients(view, roster) })
}

/** Without groups the picker is off. */
export function resolveSource(key: string, groups: readonly string[] | null, value: unknown): Resolution {
  const source = value === null ? A2UI_DEFAULT_SOURCE : A2UI_SOURCES.find((name) => name === textIn(value, 'source'))
  if (!source) {
    return refused(
      `control "${key}" is a source picker — its value must be {source}: one of ${quotedList(A2UI_SOURCES)}`,
    )
  }
  if (!groups) return resolved({ kind: 'source', source: A2UI_DEFAULT_SOURCE, choices: [], withheld: true })
  const choices = a2uiSourceChoices(groups)
  // A known source outside the groups isn't refused but replaced by the default. With the group
  // `Stores`, `klaviyo` turns into `shopify`, and the choices are `shopify` and `triple_whale`.
  return resolved({ kind: 'source', source: choices.includes(source) ? source : A2UI_DEFAULT_SOURCE, choices })
}

export function resolveAccount(
  key: string,
  { connectorType, accounts }: Declared<'account'>,
  value: unknown,
): Resolution {
  const drawn = { kind: 'account', connectorType, choices: accounts } as const
  if (value === null) return resolved({ ...drawn, account: null })
  const account = textIn(value, 'account')
  if (account === null) {
    return refused(
      `control "${key}" is an account switcher — its value must be {account} naming one of the accounts it offers, or no value for all accounts`,
    )
  }
  // An account is matched by its `value`; its label plays no part.
  return accounts.some((choice) => choice.value === account)
    ? resolved({ ...drawn, account })
    : refused(
        `control "${key}" offers no account "${account}" — pick one of the accounts it offers, or no value for all accounts`,
      )
}

export function resolveAttributionModel(key: string, value: unknown): Resolution {
  // A fresh array for each control, so the shared list of ids isn't handed out.
  const choices = [...TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS]
  const model = value === null ? TRIPLE_WHALE_DEFAULT_MODEL : choices.find((id) => id === textIn(value, 'model'))
  if (!model) {
    return refused(
      `control "${key}" is an attribution model picker — its value must be {model}: one of ${quotedList(choices)}`,
    )
  }
  return resolved({ kind: 'attributionModel', model, choices })
}
