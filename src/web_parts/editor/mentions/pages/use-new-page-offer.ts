/*
 * Decides whether a page can be made beside the one being written, and makes it. The answer comes
 * with an empty search, unless an attempt was refused at the same time or later. `create` turns a
 * failed request into a toast and null, so its callers handle no rejection for it. Searches of the
 * workspace are invalidated when a page was made or may have been.
 */
import { useCallback, useMemo, useRef, useState } from 'react'
import type { PageLinkTarget } from '../../../../bridge/markdown/page-links'
import { webRefresh } from '../../../../renderer/shared/web/web-signals'
import { useToast } from '../../../kit/overlays/toasts'
import { createLogger } from '../../../runtime/failures/create-logger'
import { mayHaveLanded } from '../../../runtime/failures/describe-failure'
import { queryKeys } from '../../../runtime/query/query-keys'
import { useAppQueryCache } from '../../../runtime/query/use-app-query'
import { makePage, refusalOf } from './page-requests'
import { type PageSearchScope, usePageSearch } from './use-page-search'

export const NEW_PAGE_COPY = {
  title: 'New page',
  creating: 'Creating a page…',
  tooLong: 'That title is too long',
  failed: "Couldn't create the page. What you typed is still there.",
  maybe: 'No answer came. The page may have been created. What you typed is still there.',
}

export type NewPageOffer = {
  /** Gives null when nothing was made. The writer has been told why. */
  readonly create: (title: string) => Promise<PageLinkTarget | null>
  readonly busy: boolean
  /** Why no page can be made here. */
  readonly refusal?: string
}

type WrittenIn = 'page' | 'brief'

const log = createLogger('page-links')

/** Whether a new page can be made next to the one being written, and how. Undefined until the server has said. */
export function useNewPageOffer(scope: PageSearchScope & { readonly writtenIn: WrittenIn }): NewPageOffer | undefined {
  const { workspaceId, current, writtenIn } = scope
  // The offer doesn't depend on what is typed, so it is always read with the empty query. Without
  // `current` there is nothing to stand next to, and the read is switched off.
  const { data: bare, dataUpdatedAt: answeredAt } = usePageSearch(scope, '', current !== '')
  const cache = useAppQueryCache()
  const { showToast } = useToast()
  const [busy, setBusy] = useState(false)
  const [refused, setRefused] = useState<{ reason: string; at: number } | null>(null)
  const isCreating = useRef(false) // Two picks can come before the next render.

  const create = useCallback(
    async (title: string) => {
      // The ref changes at once, while `busy` changes only with a render, so a second call during
      // a creation ends here and makes no second page.
      if (isCreating.current) return null
      isCreating.current = true
      setBusy(true)
      function readAgain() {
        // Or the same words would find nothing, and offer to make the page again.
        void cache.invalidateQueries(queryKeys.pageLinks.searches(workspaceId))
        webRefresh()
      }
      try {
        const page = await makePage(title, current)
        readAgain()
        return page
      } catch (error) {
        log.warn('page_links.new_page_failed', { error: String(error) })
        const reason = refusalOf(error)
        if (reason) setRefused({ reason, at: Date.now() })
        // After such a failure the page may exist, so the searches are read again as after a
        // success, and the toast leaves the outcome open. A refusal's own words go before either
        // general message.
        const isUnknown = mayHaveLanded(error)
        if (isUnknown) readAgain()
        const failure = isUnknown ? NEW_PAGE_COPY.maybe : NEW_PAGE_COPY.failed
        showToast({ tone: 'error', message: reason ? newPageRefusalCopy(reason, writtenIn) : failure })
        return null
      } finally {
        isCreating.current = false
        setBusy(false)
      }
    },
    [cache, current, showToast, workspaceId, writtenIn],
  )

  const answered = current === '' ? undefined : bare?.newPage
  // The newer word counts, and a tie goes to the refusal. A refusal at 5000 hides an answer from
  // 4000, and a read at 6000 replaces that refusal, so a place that opens up again is offered
  // without a reload.
  const latest = refused && refused.at >= answeredAt ? refused : answered
  return useMemo(() => {
    if (!latest) return undefined
    // Both a refused attempt and an answer with `available: false` carry `reason`; only
    // `available: true` lacks it.
    return { create, busy, refusal: 'reason' in latest ? newPageRefusalCopy(latest.reason, writtenIn) : undefined }
  }, [latest, create, busy, writtenIn])
}

/**
 * Any reason but `no_place` gets the general sentence, so one that this code doesn't know still
 * reads well.
 */
function newPageRefusalCopy(reason: string, writtenIn: WrittenIn): string {
  if (reason === 'no_place') return `There is no place for a new page next to this ${writtenIn}.`
  return `You can't add a page next to this ${writtenIn}.`
}
