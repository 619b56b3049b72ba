import { useEffect, useState } from 'react'
import { useSearchParams } from '../../runtime/navigation/use-router'
import { WebPageFrame } from '../web-page-frame'
import type { SavedView } from './saved-view'
import { AddViewTab, type BuildViewHref, SavedViewTabs } from './saved-view-tabs'
import { useSavedViewTabSelection } from './use-saved-views'
import { ViewTypePicker } from './view-type-picker'

/**
 * Called once they are read, and after every change. `selected`: the open view has a tab. `goneId` is the open view if
 * it was deleted.
 */
export type ReportViews = (views: readonly SavedView[], selected: boolean, goneId: string | null) => void

type ViewTabsProps = {
  readonly spaceId: string
  readonly hrefOf: BuildViewHref
  readonly onViews: ReportViews
}

/** The saved views of a space as further tabs of the host's row, and the tab that makes one. */
export function WebViewTabs({ workspaceId, ...props }: ViewTabsProps & { readonly workspaceId: string }) {
  return (
    <WebPageFrame inline workspaceId={workspaceId}>
      <ViewTabs {...props} />
    </WebPageFrame>
  )
}

function ViewTabs({ spaceId, hrefOf, onViews }: ViewTabsProps) {
  const [isPicking, setPicking] = useState(false)
  const selectedId = useSearchParams().get('viewId')
  const { savedViews, hasSelectedSavedViewTab, refetchSavedViews, settled, goneId } = useSavedViewTabSelection(
    spaceId,
    selectedId,
  )
  useEffect(() => {
    if (settled) onViews(savedViews, hasSelectedSavedViewTab, goneId)
  }, [settled, savedViews, hasSelectedSavedViewTab, goneId, onViews])
  return (
    <>
      <SavedViewTabs views={savedViews} onRefetch={refetchSavedViews} buildViewHref={hrefOf} />
      {/* Sooner, the tabs of the views would push it aside. */}
      {settled && <AddViewTab onOpen={() => setPicking(true)} />}
      {isPicking && <ViewTypePicker spaceId={spaceId} onClose={() => setPicking(false)} buildViewHref={hrefOf} />}
    </>
  )
}
