/*
 * Loads one analyzer view's dashboard and remembers the newest one that arrived. While a later
 * read is loading, the remembered dashboard is returned as ready with `pending` set, so the page
 * needn't fall back to its loading state.
 */
import { useMemo, useState } from 'react'
import type { AnalyzerDashboard, AnalyzerFilters } from '../../../bridge/calls/call-analyzer'
import { useRead } from '../../shared/reads/use-read'

type Landed =
  | { readonly status: 'failed' | 'not-found' | 'scorecard-gone' }
  /** `pending`: a newer read is running. */
  | { readonly status: 'ready'; readonly dashboard: AnalyzerDashboard; readonly pending: boolean }

/** Reads a view for each new record of filters, and when a call changed. The last dashboard stays meanwhile. */
export function useCallAnalyzerDashboard(viewId: string, filters: AnalyzerFilters, callChanges: number) {
  const [shown, setShown] = useState<AnalyzerDashboard | null>(null)
  const { state, retry } = useRead<Landed>({
    key: useMemo(() => [viewId, filters, callChanges], [viewId, filters, callChanges]),
    async read() {
      const answer = await vemra.callAnalyzer.get({ viewId, filters })
      const { status } = answer
      if (status === 'ok') return { status: 'ready', dashboard: answer.dashboard, pending: false }
      return { status: status === 'not-found' || status === 'scorecard-gone' ? status : 'failed' }
    },
    rejected: { status: 'failed' },
    logName: 'call_analyzer.get_failed',
  })
  // Setting state while rendering is allowed here because it settles: the next pass finds both
  // equal and stops.
  if (state.status === 'ready' && state.dashboard !== shown) setShown(state.dashboard)

  return {
    state:
      state.status === 'loading' && shown ? ({ status: 'ready', dashboard: shown, pending: true } as const) : state,
    retry() {
      // Forgotten first, so that a retry shows the loading state and not the remembered dashboard.
      setShown(null)
      retry()
    },
  }
}
