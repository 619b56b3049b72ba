import { startTransition, useCallback, useEffect, useMemo, useOptimistic, useSyncExternalStore } from 'react'
import { useLatest } from '../../../renderer/shared/use-latest'
import { hrefOf } from './app-location'
import { claimOnScreenNavigation, isLeavingPage } from './pending-navigation'
import {
  awaitSearch,
  getSearchRequests,
  requestSearch,
  resolveSearchRequests,
  runOwnNavigation,
  settleSearchRequests,
  subscribeSearchRequests,
} from './search-requests'
import { usePathname, useRouter, useSearchParams } from './use-router'

type UpdateOptions = {
  readonly addHistoryEntry?: boolean
  /** Don't show the change until the page renders it. */
  readonly waitForServer?: boolean
  /** The screen can already show the result, so the navigation needs no indicator. */
  readonly answeredOnScreen?: boolean
}

/** Search parameters (a filter, a tab, a week) that change on screen at once, while their navigation is on its way. */
export function useInstantSearchParams() {
  const router = useRouter()
  const pathname = usePathname()
  const rendered = useSearchParams().toString()
  const chain = useSyncExternalStore(subscribeSearchRequests, getSearchRequests)
  const [shown, show] = useOptimistic(resolveSearchRequests(chain, pathname, rendered).base)
  const searchParams = useMemo(() => new URLSearchParams(shown), [shown])

  const latest = useLatest({ router, pathname, rendered })
  useEffect(() => {
    if (chain) settleSearchRequests(pathname, rendered)
  }, [chain, pathname, rendered])

  /** `mutate` changes a copy in place. Gives whether a navigation was started. */
  const updateSearchParams = useCallback(
    (mutate: (params: URLSearchParams) => void, options: UpdateOptions = {}): boolean => {
      const { router, pathname, rendered } = latest.current
      if (isLeavingPage(pathname)) return false
      const { base, chain } = resolveSearchRequests(getSearchRequests(), pathname, rendered)
      const params = new URLSearchParams(base)
      mutate(params)
      const search = params.toString()
      if (search === base) return false

      const href = hrefOf({ pathname, search })
      const navigate = () => runOwnNavigation(() => (options.addHistoryEntry ? router.push : router.replace)(href))
      if (options.waitForServer) {
        awaitSearch(pathname, rendered, search)
        navigate()
        return true
      }
      const isClaimed = options.answeredOnScreen === true && !chain?.unclaimed
      requestSearch(pathname, rendered, search, !isClaimed)
      if (isClaimed) claimOnScreenNavigation(href)
      startTransition(() => {
        show(search)
        navigate()
      })
      return true
    },
    [show, latest],
  )

  return { searchParams, updateSearchParams }
}
