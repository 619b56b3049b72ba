import { useState } from 'react'
import { WidgetRefreshResponseSchema } from '../../../bridge/cortex/cortex-widget'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { useToast } from '../../kit/overlays/toasts'
import { reportFailure } from '../../runtime/failures/describe-failure'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { webFetch } from '../../runtime/relay/web-fetch'
import { WIDGET_REFRESH_FAILED_TOAST } from '../widget-copy'
import { jsonOf, widgetsPath } from '../widget-requests'

type Options = {
  readonly slug: string
  readonly widgetId: string
  /** Pushes data into the frame, and gives whether it was there to take it. */
  readonly postData: (payload: unknown) => boolean
  readonly refreshFetch?: typeof webFetch
}

/**
 * Fetches fresh data for a widget with a data source. `live` says that the last try reached the running frame, and
 * `refreshedAt` from when the data on show is, if any did.
 */
export function useWidgetRefresh({ slug, widgetId, postData, refreshFetch = webFetch }: Options) {
  const { showToast } = useToast()
  const [refreshing, setRefreshing] = useState(false)
  const [live, setLive] = useState(false)
  const [refreshedAt, setRefreshedAt] = useState<string | null>(null)
  const isMounted = useIsMounted()

  async function refresh() {
    if (refreshing) return
    setRefreshing(true)
    try {
      const response = await refreshFetch(widgetsPath(slug, widgetId, 'refresh'), { method: 'POST' })
      if (postData(await freshDataOf(response))) {
        setLive(true)
        setRefreshedAt(new Date().toISOString())
      }
    } catch (error) {
      reportFailure(error, { context: 'cortex.widgets.refresh' })
      setLive(false)
      if (isMounted.current) showToast({ message: WIDGET_REFRESH_FAILED_TOAST, tone: 'error' })
    }
    setRefreshing(false)
  }

  return { refresh, refreshing, live, refreshedAt }
}

async function freshDataOf(response: Response): Promise<unknown> {
  if (!response.ok) throw await RequestFailure.fromResponse(response)
  const answer = WidgetRefreshResponseSchema.safeParse(await jsonOf(response))
  if (!answer.success) throw new Error('refresh malformed response')
  return answer.data.data
}
