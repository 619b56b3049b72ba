import { createContext, useContext } from 'react'
import type { AnalyzerView } from '../../../bridge/calls/call-analyzer'
import type { DesktopApi } from '../../../bridge/contract'
import { useRead } from '../../shared/reads/use-read'
import { useWorkspaces, workspaceToRead } from '../../shared/workspace/use-workspaces'

type ViewsState =
  | { readonly status: 'failed' | 'hidden' }
  | { readonly status: 'ready'; readonly views: readonly AnalyzerView[]; readonly newLink: string | null }

export type CallAnalyzerColumn = {
  readonly views: ReturnType<typeof useCallAnalyzerViews>
  /** The view whose page is open. */
  readonly openId: string | null
  readonly onOpen: (view: AnalyzerView) => void
}

/** The calls area holds the views and the open page: the column itself remounts when it is narrowed. */
export const CallAnalyzerColumnContext = createContext<CallAnalyzerColumn | null>(null)
export const useCallAnalyzerColumn = () => useContext(CallAnalyzerColumnContext)

/** The workspace's views, read once for each workspace. */
export function useCallAnalyzerViews() {
  return useRead<ViewsState>({
    key: workspaceToRead(useWorkspaces()),
    read: async () => stateOf(await vemra.callAnalyzer.list()),
    rejected: { status: 'failed' },
    logName: 'call_analyzer.list_failed',
  })
}

/** The calls list explains the other refusals. */
function stateOf(result: Awaited<ReturnType<DesktopApi['callAnalyzer']['list']>>): ViewsState {
  if (result.status === 'ok') return { status: 'ready', views: result.views, newLink: result.newLink }
  return { status: result.status === 'unavailable' || result.status === 'not-provisioned' ? 'failed' : 'hidden' }
}
