/*
 * Reads one document by its slug and shows its page, or a skeleton, a failure or a not-found
 * message under the same kind of crumbs and heading. Once the read is ready, its data and the rest
 * of the hook's result go down to the full page, which adds a download, an editing session and a
 * title that can be ahead of the read. Changes come back through `refresh`, which reads the
 * document again and reports to `browse.places`. One ref to the body's element serves the editing
 * hook, the height measurement and the outline.
 */
import { type MouseEvent, useRef, useState } from 'react'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { useSteady } from '../../shared/controls/use-steady'
import { nodeIcon } from '../../shared/cortex/cortex-icons'
import { FormError } from '../../shared/fields/form-error'
import { FailedState } from '../../shared/states/failed-state'
import { RefreshFailedNote } from '../../shared/states/refresh-failed-note'
import { CORTEX_COPY } from '../cortex-copy'
import type { CortexBrowse } from '../library/cortex-browse'
import { Message } from '../library/messages'
import { Crumbs, crumbsTo, PageHead } from '../library/page-head'
import type { CortexPins } from '../tree/use-marks'
import { CortexEditBody, EditToggle } from './body/cortex-edit-body'
import { DocumentBody } from './body/document-body'
import { DocumentWebLocation } from './body/document-web-location'
import { TextSkeleton } from './body/reader-pieces'
import { CortexOutline } from './cortex-outline'
import { DOCUMENT_COPY } from './document-copy'
import { DocumentHeader, StarButton } from './header/document-header'
import { DownloadNote } from './header/download-note'
import { ReferencedBy } from './referenced-by'
import { type CortexDocumentState, useCortexDocument } from './use-cortex-document'
import { useDocumentEditing } from './use-document-editing'
import { useDownloadOriginal } from './use-download-original'

type DocumentViewProps = {
  browse: CortexBrowse
  slug: string
  /** Down to its row in the tree. Empty for a new document, until the tree has been read again. */
  path: readonly CortexTreeNode[]
  stars: CortexPins
}

/** The page of one document. Another document needs another `key`. */
export function DocumentView(props: DocumentViewProps) {
  const { browse, slug, path, stars } = props
  // Whatever the hook returns besides `state` stays together as `read`, so the page can retry,
  // read afresh for the editor and tell that a refresh failed.
  const { state, ...read } = useCortexDocument(slug)
  if (state.status === 'ready') return <DocumentPage {...props} {...state} read={read} />
  // An empty path has no last row. The title then falls back to the general word, the icon to the
  // plain document one, and the star is left out because it needs a row's key.
  const row = path.at(-1)
  const title = row?.name ?? CORTEX_COPY.document
  return (
    <>
      <Crumbs items={crumbsTo(browse, path.slice(0, -1), { label: title })} />
      <PageHead
        icon={row ? nodeIcon(row) : 'document'}
        title={title}
        actions={row && <StarButton row={row} stars={stars} />}
      />
      {state.status === 'loading' && <TextSkeleton label={CORTEX_COPY.documentLoading} />}
      {state.status === 'failed' && <FailedState onRetry={read.retry}>{CORTEX_COPY.documentFailed}</FailedState>}
      {state.status === 'not-found' && <Message icon="document" title={CORTEX_COPY.documentNotFound} alert />}
    </>
  )
}

/**
 * Narrowed to the `ready` state, so `document` and `webLink` need no checks for a missing value
 * below.
 */
type DocumentPageProps = DocumentViewProps &
  Extract<CortexDocumentState, { status: 'ready' }> & { read: Omit<ReturnType<typeof useCortexDocument>, 'state'> }

/**
 * The editing session and the renamed title live in this component's hooks, so both are lost if
 * `state` leaves `ready` and the component unmounts.
 */
function DocumentPage({ browse, slug, path, stars, document, webLink, read }: DocumentPageProps) {
  const { workspaceId, onChanged } = browse.places
  const steadyPath = useSteady(path, ({ key }) => key) // After a move, the old places stand before the document.
  // Cuts the crumbs off just before the document's own row, which is found by key because the
  // steady path can differ from `path`. With the keys a, b, d and d as the document, this is 2,
  // and `slice(0, 2)` leaves a and b.
  const ownAt = steadyPath.findIndex(({ key }) => key === path.at(-1)?.key)
  const bodyRef = useRef<HTMLDivElement>(null)
  // Body height in pixels, measured just before editing is toggled. It applies only while a
  // session exists and is busy; at other times the body takes its natural height.
  const [heldHeight, setHeldHeight] = useState(0)
  // `over` is the document object that the new title was laid over. It is compared by identity, so
  // the entry lapses by itself when another object arrives and needs no clearing.
  const [renamed, setRenamed] = useState<{ readonly over: object; readonly title: string } | null>(null)
  const original = useDownloadOriginal(slug, document.title)
  // `refresh` is declared further down, but function declarations are hoisted, so it can be handed
  // over here.
  const editing = useDocumentEditing({ bodyRef, document, readFresh: read.readFresh, onChanged: refresh })

  // Both halves are needed: `retry` renews this document, while `onChanged` tells the surrounding
  // places, whose rows and crumbs come from elsewhere.
  function refresh() {
    read.retry()
    onChanged()
  }
  function onRenamed(title: string) {
    setRenamed({ over: document, title }) // Until the document has been read again.
    refresh()
  }

  function toggleEditing(event: MouseEvent) {
    // Measured before the toggle, while the old content still stands in the element. After it, the
    // height could already be that of the next content.
    setHeldHeight(bodyRef.current?.offsetHeight ?? 0)
    editing.toggle(event)
  }

  // Renaming "Plan" to "Budget" shows "Budget" while `document` is still the same object. After
  // the next read `over` no longer matches, and the title that was read wins, even if it is a
  // third one.
  const title = renamed?.over === document ? renamed.title : document.title
  // Made once for two uses: the page when nobody is editing, and the editor's `fallback` during a
  // session.
  const body = (
    <DocumentBody
      {...{ document, workspaceId, webLink }}
      onOpenDocument={browse.openDocument}
      onDownload={original.download}
    />
  )
  // `false` for other viewer kinds, so they get no toggle at all. A text that can't be edited
  // keeps the toggle and gives a reason; during a session the reason stays null even if a later
  // read has no `editing`, so the way out remains open.
  const editToggle = document.viewerKind === 'text' && (
    <EditToggle
      reason={document.editing || editing.session ? null : DOCUMENT_COPY.editNotHere}
      editing={editing.session !== null}
      busy={editing.busy}
      onToggle={toggleEditing}
    />
  )
  return (
    <>
      <Crumbs items={crumbsTo(browse, steadyPath.slice(0, ownAt), { label: title })} />
      <DocumentHeader
        {...{ browse, document, title, stars, editToggle, onRenamed }}
        row={path.at(-1) ?? null}
        onDownload={document.canDownloadSource ? original.download : null}
        onRefresh={refresh}
      >
        <DownloadNote text={original.busy ? DOCUMENT_COPY.downloading : original.note} />
        {editing.error && <FormError>{editing.error}</FormError>}
        {editing.isBehind && (
          <p role="status" className="text-secondary">
            {DOCUMENT_COPY.stillSaving}
          </p>
        )}
        {read.refreshFailed && <RefreshFailedNote text={CORTEX_COPY.refreshFailed} onRetry={read.retry} />}
      </DocumentHeader>
      {/* The crumbs stay at the top, so whatever else stays in sight stands below them. */}
      <div className="flex shrink-0 items-start justify-between gap-12 [--sticky-top:2.75rem]">
        <div className="min-w-0 flex-1">
          <h2 className="sr-only">{DOCUMENT_COPY.content}</h2>
          <div
            ref={bodyRef}
            // When the editor closes, its widgets go first, and the page would jump.
            style={{ minHeight: editing.busy && editing.session ? heldHeight : undefined }}
            className="[&_:is(h1,h2,h3,h4)]:scroll-mt-14 [&_:is(h1,h2,h3,h4)]:outline-hidden"
          >
            <DocumentWebLocation slug={slug} onOpenDocument={browse.openDocument}>
              {editing.session ? (
                <CortexEditBody
                  key={editing.session.count}
                  document={editing.session.document}
                  workspaceId={workspaceId}
                  fallback={body}
                  onReload={editing.reload}
                />
              ) : (
                body
              )}
            </DocumentWebLocation>
          </div>
          <ReferencedBy refs={document.referencedBy} nodes={browse.nodes} onOpenFolder={browse.openNode} />
        </div>
        <CortexOutline bodyRef={bodyRef} />
      </div>
    </>
  )
}
