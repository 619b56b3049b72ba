import { normalizeSearch } from './app-location'
import { subscribeNavigationStart } from './navigation-start-bus'

/**
 * The searches that a screen has asked for and the page hasn't rendered yet, so that a second quick change builds on
 * the first. The chain is "in-flight" while the page renders one of its earlier searches. It ends as "settled" when
 * the newest or the awaited one is rendered, and as "superseded" when any other is.
 */
export type SearchRequestChain = {
  readonly pathname: string
  /** What was on screen at the first request. */
  readonly from: string
  /** Every search asked for since, the newest last. */
  readonly steps: readonly string[]
  /** A search that shows only once the server has answered it. */
  readonly awaiting?: string
  /** Some request of the chain couldn't be answered on screen. */
  readonly unclaimed: boolean
}

type Resolution = {
  readonly state: 'idle' | 'settled' | 'in-flight' | 'superseded'
  /** The search on which the next request builds. */
  readonly base: string
  readonly chain: SearchRequestChain | null
}

export function resolveSearchRequests(chain: SearchRequestChain | null, pathname: string, search: string): Resolution {
  const rendered = normalizeSearch(search)
  if (chain?.pathname !== pathname) return { state: 'idle', base: rendered, chain: null }
  const newest = chain.steps.at(-1) ?? chain.from
  if (rendered === newest || rendered === chain.awaiting) return { state: 'settled', base: rendered, chain: null }
  if (rendered === chain.from || chain.steps.includes(rendered)) return { state: 'in-flight', base: newest, chain }
  return { state: 'superseded', base: rendered, chain: null }
}

const listeners = new Set<() => void>()
let current: SearchRequestChain | null = null
let ownNavigationDepth = 0
let disconnect = () => {}

export function getSearchRequests(): SearchRequestChain | null {
  return current
}

export function subscribeSearchRequests(listener: () => void): () => void {
  if (listeners.size === 0) {
    disconnect = subscribeNavigationStart(() => {
      if (ownNavigationDepth === 0) setChain(null)
    })
  }
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    disconnect()
    current = null
  }
}

export function settleSearchRequests(pathname: string, rendered: string): void {
  setChain(resolveSearchRequests(current, pathname, rendered).chain)
}

export function requestSearch(pathname: string, rendered: string, next: string, unclaimed: boolean): void {
  const { chain } = resolveSearchRequests(current, pathname, rendered)
  setChain({
    pathname,
    from: chain?.from ?? normalizeSearch(rendered),
    steps: [...(chain?.steps ?? []), normalizeSearch(next)],
    unclaimed: unclaimed || (chain?.unclaimed ?? false),
  })
}

/** Records nothing unless a chain is in flight. */
export function awaitSearch(pathname: string, rendered: string, next: string): void {
  const { chain } = resolveSearchRequests(current, pathname, rendered)
  setChain(resolveSearchRequests(chain && { ...chain, awaiting: normalizeSearch(next) }, pathname, rendered).chain)
}

/** Any navigation drops the chain, except those that start inside this call. */
export function runOwnNavigation(navigate: () => void): void {
  ownNavigationDepth += 1
  try {
    navigate()
  } finally {
    ownNavigationDepth -= 1
  }
}

function setChain(chain: SearchRequestChain | null) {
  if (chain === current) return
  current = chain
  for (const listener of [...listeners]) listener()
}
