/*
 * Turns a loaded document into a reader view, picks the branch that suits it and renders the body
 * inside a workspace's query provider. Clicks are caught at the root on their way down, so that a
 * download link goes to the host's callback instead of being followed.
 */
import { type MouseEvent, useEffect, useEffectEvent, useMemo, useRef } from 'react'
import type { DocumentWithReader } from '../../bridge/cortex/cortex-document'
import { showCortexPictures } from '../../renderer/shared/cortex/cortex-pictures'
import { WebPartRoot } from '../kit/web-part-root'
import { WorkspaceQueryProvider } from '../runtime/query/workspace-query-provider'
import { onViewerNeedsNewer } from '../runtime/relay/viewer-family'
import { CortexDocBody } from './cortex-doc-body'
import { readerViewOf } from './reader-view'
import { resolveCortexDocRenderBranch } from './render-branch'

const DOWNLOAD_HREF = /^\/api\/cortex\/documents\/[^/?#]+\/source\?download=1$/

type WebDocViewerProps = {
  readonly document: DocumentWithReader
  readonly workspaceId: string
  readonly onNeedsNewer: () => void
  readonly onDownload: () => void
}

/** The web part that shows a document's body, whatever its kind. */
export function WebDocViewer({ document, workspaceId, onNeedsNewer, onDownload }: WebDocViewerProps) {
  const { canDownloadSource } = document
  // A malformed reader record throws here, during rendering. The memo keeps `doc` the same object
  // until the document changes, which the branch memo below relies on.
  const doc = useMemo(() => readerViewOf(document), [document])
  const branch = useMemo(() => resolveCortexDocRenderBranch(doc), [doc])
  const fileAccess = useMemo(
    () => ({ confirmed: canDownloadSource, checkFailed: !canDownloadSource }),
    [canDownloadSource],
  )

  const rootRef = useRef<HTMLDivElement>(null)
  useEffect(() => (rootRef.current ? showCortexPictures(rootRef.current) : undefined), [])
  // The effect event calls the latest `onNeedsNewer`, so the subscription below is made once and
  // needn't be renewed when the callback changes.
  const reportNeedsNewer = useEffectEvent(onNeedsNewer)
  useEffect(() => onViewerNeedsNewer(() => reportNeedsNewer()), [])

  return (
    <WebPartRoot ref={rootRef} onClickCapture={(event) => takeDownloadClick(event, onDownload)}>
      <WorkspaceQueryProvider workspaceId={workspaceId}>
        <CortexDocBody {...{ doc, branch, fileAccess, canDownloadSource }} />
      </WorkspaceQueryProvider>
    </WebPartRoot>
  )
}

/** The page can't follow a download link, so a click on one becomes the host's download. True if it was one. */
export function takeDownloadClick(event: Pick<MouseEvent, 'target' | 'preventDefault'>, onDownload: () => void) {
  // The click may land on an icon inside the link, so the search climbs to the nearest anchor. A
  // held-back download link has no `href` and is not matched. `getAttribute` gives the address as
  // written; the resolved `href` property would begin with an origin and fail the pattern.
  const link = event.target instanceof Element ? event.target.closest('a[href]') : null
  if (!DOWNLOAD_HREF.test(link?.getAttribute('href') ?? '')) return false
  event.preventDefault()
  onDownload()
  return true
}
