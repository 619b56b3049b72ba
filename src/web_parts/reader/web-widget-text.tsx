import { useLayoutEffect, useMemo, useRef } from 'react'
import type { DocumentWithReader } from '../../bridge/cortex/cortex-document'
import { showCortexPictures } from '../../renderer/shared/cortex/cortex-pictures'
import { WebPartRoot } from '../kit/web-part-root'
import { WorkspaceQueryProvider } from '../runtime/query/workspace-query-provider'
import { ReadOnlyTextBody } from './read-only-text-body'
import { readerViewOf } from './reader-view'

type WebWidgetTextProps = { readonly document: DocumentWithReader; readonly workspaceId: string }

/** The web part that shows a document whose text holds widgets or chips. */
export function WebWidgetText({ document, workspaceId }: WebWidgetTextProps) {
  const doc = useMemo(() => readerViewOf(document), [document])
  const rootRef = useRef<HTMLDivElement>(null)
  // A picture that has been read has its height before the page is drawn.
  useLayoutEffect(() => (rootRef.current ? showCortexPictures(rootRef.current) : undefined), [])
  return (
    <WebPartRoot ref={rootRef}>
      <WorkspaceQueryProvider workspaceId={workspaceId}>
        <ReadOnlyTextBody doc={doc} />
      </WorkspaceQueryProvider>
    </WebPartRoot>
  )
}
