import { createListeners } from '../../../bridge/create-listeners'
import { webOrigin } from '../../../renderer/shared/web-origin'
import { type AppLocation, hrefOf, isSameLocation, normalizeAppLocation, PLACEHOLDER_ORIGIN } from './app-location'
import { subscribeNavigationStart } from './navigation-start-bus'

/**
 * The navigation that has started and isn't rendered yet: none → pending → slow → none. It ends when the page moves
 * anywhere, when a start leads back to where the page is, or when it has waited too long. Starts that replace each
 * other form a run, which turns slow as a whole.
 */

const PENDING_NAVIGATION_VISIBLE_BY_MS = 100
const FRAME_MS = 17
const TIMER_SLACK_MS = 3
const PENDING_NAVIGATION_SLOW_AFTER_MS = PENDING_NAVIGATION_VISIBLE_BY_MS - FRAME_MS - TIMER_SLACK_MS
const PENDING_NAVIGATION_MAX_MS = 10_000
const ON_SCREEN_CLAIM_MAX_MS = 1_000
const CONNECTION = Symbol.for('vemra.pending-navigation.connection')

type PendingNavigation = {
  readonly targetPathname: string
  readonly targetSearch: string
  readonly navigationType: string
  readonly startedAt: number
  readonly runStartedAt: number
  readonly fromPathname: string
  readonly fromSearch: string
  /** It has taken long enough to be shown. */
  readonly slow: boolean
}

type PageLocation = AppLocation & { readonly origin: string }

export function createPendingNavigationStore(readLocation: () => PageLocation | null = readPageLocation) {
  const listeners = createListeners()
  let committed: AppLocation | null = null
  let pending: PendingNavigation | null = null
  let claim: { readonly href: string; readonly endsAt: number } | null = null
  let lastStartedAt: number | null = null
  let timers: ReturnType<typeof setTimeout>[] = []

  function setPending(next: PendingNavigation | null) {
    if (next === pending) return
    pending = next
    for (const timer of timers) clearTimeout(timer)
    timers = []
    if (next) {
      runAt(next.startedAt + PENDING_NAVIGATION_MAX_MS, () => setPending(null))
      if (!next.slow) {
        runAt(next.runStartedAt + PENDING_NAVIGATION_SLOW_AFTER_MS, () => setPending({ ...next, slow: true }))
      }
    }
    listeners.notify()
  }

  function runAt(at: number, callback: () => void) {
    timers.push(setTimeout(callback, Math.max(0, at - Date.now())))
  }

  function start(href: string, navigationType: string) {
    const now = Date.now()
    const onScreenHref = claim && now <= claim.endsAt ? claim.href : null
    claim = null
    const page = readLocation()
    if (!page) return
    lastStartedAt = now

    const from = committed ?? normalizeAppLocation(page.pathname, page.search)
    const target = resolveInApp(href, page.origin, from)
    if (!target) return
    const onScreen = onScreenHref === null ? null : resolveInApp(onScreenHref, page.origin, from)
    if (isSameLocation(from, target) || isSameLocation(onScreen, target)) return setPending(null)
    setPending({
      targetPathname: target.pathname,
      targetSearch: target.search,
      navigationType,
      startedAt: now,
      runStartedAt: pending?.runStartedAt ?? now,
      fromPathname: from.pathname,
      fromSearch: from.search,
      slow: pending?.slow ?? false,
    })
  }

  return {
    start,
    /** The page has rendered this location. Any move away ends the wait, since a navigation may be redirected. */
    commit(pathname: string, search: string) {
      committed = normalizeAppLocation(pathname, search)
      const from = pending && { pathname: pending.fromPathname, search: pending.fromSearch }
      if (!isSameLocation(from, committed)) setPending(null)
    },
    /** The screen already shows this address, so the next start has nothing to wait for if it leads there. */
    claimOnScreen(href: string) {
      claim = { href, endsAt: Date.now() + ON_SCREEN_CLAIM_MAX_MS }
    },
    subscribe: listeners.add,
    getSnapshot: () => pending,
    getLastStartedAt: () => lastStartedAt,
  }
}

/** The page's own store. */
export const pendingNavigation = createPendingNavigationStore()
export const claimOnScreenNavigation = pendingNavigation.claimOnScreen

export function isLeavingPage(pathname: string): boolean {
  const pending = pendingNavigation.getSnapshot()
  return pending !== null && pending.targetPathname !== normalizeAppLocation(pathname, '').pathname
}

function readPageLocation(): PageLocation {
  return { origin: webOrigin() ?? PLACEHOLDER_ORIGIN, pathname: location.pathname, search: location.search }
}

/** Null for an address outside the web app. */
function resolveInApp(href: string, origin: string, from: AppLocation): AppLocation | null {
  const base = origin + hrefOf(from)
  const url = URL.canParse(href, base) ? new URL(href, base) : null
  return url?.origin === origin ? normalizeAppLocation(url.pathname, url.search) : null
}

/** When this module is loaded a second time, the earlier copy's store stops listening. */
function connectOnLoad() {
  Reflect.get(globalThis, CONNECTION)?.()
  const disconnect = subscribeNavigationStart(({ href, navigationType }) =>
    pendingNavigation.start(href, navigationType),
  )
  Reflect.set(globalThis, CONNECTION, disconnect)
}

connectOnLoad()
