import { type A2uiBound, isA2uiSourceDenied, resolveA2uiBoundSource } from '../contract/bound-answer'
import { type A2uiDrawnView, a2uiDrawnView } from '../contract/resolved-controls'
import { childIdsOf, dataPointerOf } from '../contract/surface-spec'
import { A2UI_VIEW_KLAVIYO_SOURCE, a2uiViewHiddenNodeIds } from '../controls/view-choices'
import { readShopifyOrdersByStore } from '../series/stores/store-split'
import type { A2uiComponent, A2uiComponentOf } from '../spec/catalogue/component-schema'
import { klaviyoClientCards } from './clients/client-card-plan'

export type A2uiAccountLayout = {
  readonly components: readonly A2uiComponent[]
  /** The components that the board's view doesn't show. */
  readonly hidden: ReadonlySet<string>
}

/** Under the section that shows the figures of stores and of e-mails in one row. */
export const COMBINED_ACCOUNTS_CAPTION = 'Stores and their emails together'
const STORE_FIGURES = 5
const EMAIL_FIGURES = 4

type Components = ReadonlyMap<string, A2uiComponent>
type Section = A2uiComponentOf<'Section'>

/** What a board draws for its view and accounts. */
export function a2uiAccountLayoutOf(components: readonly A2uiComponent[], bound: A2uiBound): A2uiAccountLayout {
  const drawn = a2uiDrawnView(bound.controls)
  const layout = a2uiCombinedAccountsLayout(components, drawn, bound)
  const showsStores = drawn?.view === 'cro' || drawn?.view === 'all'
  const isWithoutClients = drawn?.withheld === false && drawn.clients?.length === 0
  if (!showsStores || !isWithoutClients || !components.some((node) => listsStores(node, bound))) return layout
  // Nobody is a client yet, and still there are stores to show.
  const untagged = components.map((node) => (node.view === 'cro' ? { ...node, view: undefined } : node))
  return { components: layout.components, hidden: a2uiViewHiddenNodeIds(untagged, drawn) }
}

function listsStores(node: A2uiComponent, bound: A2uiBound): boolean {
  if (node.component !== 'StoreCards') return false
  const entry = resolveA2uiBoundSource(bound, node.data.path)
  return entry?.ok === true && (readShopifyOrdersByStore(entry.data)?.stores?.length ?? 0) > 0
}

/** In the views that show both sides, the e-mails of the stores join the stores' own section. */
function a2uiCombinedAccountsLayout(
  components: readonly A2uiComponent[],
  drawn: A2uiDrawnView | null,
  bound: A2uiBound,
): A2uiAccountLayout {
  const hidden = new Set(a2uiViewHiddenNodeIds(components, drawn))
  const showsBoth = drawn?.view === 'dual' || drawn?.view === 'all'
  if (!drawn || drawn.withheld || !showsBoth || !drawn.clients?.length) return { components, hidden }
  foldClientCards(components, hidden, bound)

  const byId: Components = new Map(components.map((node) => [node.id, node]))
  const pair = components.map((parent) => pairUnder(parent, byId, hidden)).find((found) => found !== null)
  if (!pair) return { components, hidden }
  const { stores, emails, storeRow, emailRow, notes } = pair
  hidden.add(emails.id)
  const section: Section = {
    ...stores,
    ...(drawn.view === 'dual' && { caption: COMBINED_ACCOUNTS_CAPTION }),
    children: [...stores.children, ...notes],
  }
  const row = { ...storeRow, children: [...storeRow.children, ...emailRow.children] }
  const rewritten = components.map((node) => (node.id === section.id ? section : node.id === row.id ? row : node))
  return { components: rewritten, hidden }
}

/** A section of stores and one of e-mails that can be told as one. */
function pairUnder(parent: A2uiComponent, byId: Components, hidden: ReadonlySet<string>) {
  const sections = childIdsOf(parent)
    .flatMap((id) => byId.get(id) ?? [])
    .filter((node) => node.component === 'Section')
  const stores = sections.find(({ view }) => view === 'cro')
  const emails = sections.find(({ view }) => view === 'retention')
  if (!stores || !emails || hidden.has(stores.id) || hidden.has(emails.id)) return null
  const storeRow = metricRow(stores, byId, STORE_FIGURES)
  const emailRow = metricRow(emails, byId, EMAIL_FIGURES)
  const others = emails.children.slice(1).flatMap((id) => byId.get(id) ?? [])
  const notes = others.filter(({ component }) => component === 'Text')
  const isPlain = others.every(
    (node) => node.component === 'Text' || (node.component === 'LineChart' && node.series === 'client'),
  )
  return storeRow && emailRow && isPlain
    ? { stores, emails, storeRow, emailRow, notes: notes.map(({ id }) => id) }
    : null
}

/** The row that a section begins with, if it has just so many figures. */
function metricRow({ children }: Section, byId: Components, count: number): A2uiComponentOf<'Row'> | null {
  const row = byId.get(children[0] ?? '')
  if (row?.component !== 'Row' || row.children.length !== count) return null
  return row.children.every((id) => byId.get(id)?.component === 'MetricCard') ? row : null
}

/** The cards of the stores show their clients' e-mail figures, so that the clients need no cards of their own. */
function foldClientCards(components: readonly A2uiComponent[], hidden: Set<string>, bound?: A2uiBound): void {
  const parents = new Map(components.flatMap((parent) => childIdsOf(parent).map((id) => [id, parent] as const)))
  const isDrawn = ({ id }: A2uiComponent) => {
    const seen = new Set<string>() // A folded board can't go round, and a wrong one mustn't hang.
    for (let at: string | undefined = id; at !== undefined && !seen.has(at); at = parents.get(at)?.id) {
      if (hidden.has(at)) return false
      seen.add(at)
    }
    return true
  }
  const payloadOf = (node: A2uiComponent): { readonly data?: unknown } | null => {
    if (!bound) return {}
    const entry = resolveA2uiBoundSource(bound, dataPointerOf(node) ?? '')
    return entry?.ok && !isA2uiSourceDenied(entry) ? { data: entry.data } : null
  }
  const drawn = components.filter(isDrawn)
  if (!drawn.some((node) => node.component === 'StoreCards' && payloadOf(node))) return
  for (const node of drawn) {
    const payload = node.component === 'KlaviyoClientCards' ? payloadOf(node) : null
    // A block that says why it has no cards stays.
    const isFolded =
      payload && (!('data' in payload) || klaviyoClientCards(A2UI_VIEW_KLAVIYO_SOURCE, payload.data).kind === 'cards')
    if (!isFolded) continue
    hidden.add(node.id)
    let parent = parents.get(node.id)
    while (parent && !hidden.has(parent.id) && childIdsOf(parent).every((id) => hidden.has(id))) {
      hidden.add(parent.id)
      parent = parents.get(parent.id)
    }
  }
}
