import { useCallback, useEffect } from 'react'
import { errorName } from '../../../bridge/error-name'
import { createLogger } from '../../runtime/failures/create-logger'
import { useAsync } from '../../runtime/query/use-async'
import { webFetch } from '../../runtime/relay/web-fetch'
import { isShownAsTab } from './built-in-tabs'
import { type SavedView, savedViewsOf } from './saved-view'

const SAVED_VIEWS_CHANGED_EVENT = 'vemra:saved-views-changed'
const NO_VIEWS: readonly SavedView[] = []

const log = createLogger('saved-views')

/** Tells the tabs of a space to read its views again. */
export function announceSavedViewsChanged(spaceId: string): void {
  window.dispatchEvent(new CustomEvent(SAVED_VIEWS_CHANGED_EVENT, { detail: { spaceId } }))
}

/** Calls back with the id of the space whose views have changed. */
function onSavedViewsChanged(listener: (spaceId: string) => void): () => void {
  const handle = (event: Event) => {
    const spaceId: unknown = event instanceof CustomEvent ? event.detail?.spaceId : null
    if (typeof spaceId === 'string') listener(spaceId)
  }
  window.addEventListener(SAVED_VIEWS_CHANGED_EVENT, handle)
  return () => window.removeEventListener(SAVED_VIEWS_CHANGED_EVENT, handle)
}

/**
 * A space's saved views. Another `refreshKey` reads them again. When that fails the last ones stay, so that no tab
 * goes because the connection did.
 */
function useSavedViews(spaceId: string, refreshKey: string | null) {
  const read = useAsync(() => readSavedViews(spaceId), { requestKey: JSON.stringify([spaceId, refreshKey]) })
  const { data, error, isLoading, refetch } = read
  useEffect(() => onSavedViewsChanged((changed) => void (changed === spaceId && refetch())), [spaceId, refetch])
  const isFresh = data !== null && error === null && !isLoading
  return { views: data ?? NO_VIEWS, settled: data !== null || error !== null, isFresh, refetch }
}

async function readSavedViews(spaceId: string): Promise<readonly SavedView[]> {
  try {
    const response = await webFetch(`/api/spaces/${spaceId}/views`, { cache: 'no-store' })
    if (response.ok) return savedViewsOf(await response.json())
    throw new Error(`saved_views_fetch_${response.status}`)
  } catch (error) {
    log.warn('saved_views.fetch_failed', { error: errorName(error) })
    throw error
  }
}

/** The views of a space, with whether the selected one shows as a tab. It is `settled` once the first read has ended. */
export function useSavedViewTabSelection(spaceId: string, selectedId: string | null) {
  const { views, settled, isFresh, refetch } = useSavedViews(spaceId, selectedId)
  return {
    savedViews: views,
    refetchSavedViews: useCallback(() => void refetch(), [refetch]),
    hasSelectedSavedViewTab: views.some((view) => view.id === selectedId && isShownAsTab(view)),
    settled,
    /** The selected view, if it was deleted. */
    goneId: isFresh && views.every(({ id }) => id !== selectedId) ? selectedId : null,
  }
}
