/*
 * Picks how a document is drawn. The branch handed in names a kind, the kind picks a renderer from
 * a table, and a kind without an entry is read as prose. A branch marked with a missing original
 * skips the table and gets a notice. The renderers share one context object, built from the props
 * with the two optional flags defaulting to false.
 */
import type { ReactNode } from 'react'
import { lazyComponent } from '../../renderer/shared/layout/lazy-component'
import { Skeleton } from '../kit/controls/skeleton'
import { DocReaderCsvTable } from './csv/doc-reader-csv-table'
import { GoogleSlideDeckBody } from './decks/google-slide-deck-body'
import type { DocBodyContext } from './doc-body-context'
import { GoogleDocBody } from './google/google-doc-body'
import { GoogleSheetGridBody } from './google/google-sheet-grid-body'
import { ImageBody, VideoBody } from './media-bodies'
import { DriveBody, MissingOriginalBody, NoInlineRendererBody } from './notice-bodies'
import { PdfBody } from './pdf/pdf-body'
import { ReadOnlyTextBody } from './read-only-text-body'
import { type DocRenderBranch, isEditableViewerKind, isWorkbook, type ViewerKind } from './render-branch'

const TextBody = lazyComponent(async () => (await import('./text-body')).TextBody)

/** The keys start a body over for another document, and a sheet or a deck also after a sync. */
const DOC_BODY_RENDERERS: Readonly<Partial<Record<ViewerKind, (ctx: DocBodyContext) => ReactNode>>> = {
  image: (ctx) => <ImageBody ctx={ctx} />,
  video: (ctx) => <VideoBody key={ctx.doc.slug} ctx={ctx} />,
  // The table splits its file as comma-separated text, so a document that `isWorkbook` accepts
  // gets the notice instead.
  csv: (ctx) =>
    isWorkbook(ctx.doc) ? <NoInlineRendererBody ctx={ctx} /> : <DocReaderCsvTable key={ctx.doc.slug} {...ctx} />,
  pdf: (ctx) => <PdfBody key={ctx.doc.slug} ctx={ctx} />,
  'google-doc': (ctx) => <GoogleDocBody key={ctx.doc.slug} ctx={ctx} />,
  'google-sheet': (ctx) => <GoogleSheetGridBody key={versionKey(ctx)} ctx={ctx} />,
  'google-slide': (ctx) => <GoogleSlideDeckBody key={versionKey(ctx)} ctx={ctx} />,
  word: (ctx) => <NoInlineRendererBody ctx={ctx} />,
  presentation: (ctx) => <NoInlineRendererBody ctx={ctx} />,
  drive: (ctx) => <DriveBody ctx={ctx} />,
  text: EditableTextBody,
}

/**
 * `kind` is taken out because it is read from `branch`, so a caller can't pass one that disagrees
 * with it.
 */
type CortexDocBodyProps = Omit<DocBodyContext, 'kind' | 'canDownloadSource' | 'holdEditing'> & {
  readonly branch: DocRenderBranch
  readonly canDownloadSource?: boolean
  readonly holdEditing?: boolean
  readonly className?: string
}

/** Shows a document with the body of its kind. */
export function CortexDocBody(props: CortexDocBodyProps) {
  const { branch, className, canDownloadSource = false, holdEditing = false, ...rest } = props
  const ctx = { ...rest, kind: branch.kind, canDownloadSource, holdEditing }
  return (
    <div className={className}>
      {branch.missingOriginalKind ? <MissingOriginalBody ctx={ctx} /> : renderDocBody(ctx)}
    </div>
  )
}

function renderDocBody(ctx: DocBodyContext): ReactNode {
  // The entry is called as a plain function, not mounted as a component, so the key on the element
  // it returns decides when a body is mounted anew. For the same reason the functions called here
  // must not use hooks: which of them runs changes with the kind.
  return (DOC_BODY_RENDERERS[ctx.kind] ?? ProseBody)(ctx)
}

/**
 * Slug `plan` updated at `T1` gives `plan T1`. When `updatedAt` changes, so does the key, and
 * React drops the old body with its state.
 */
function versionKey({ doc }: DocBodyContext): string {
  return `${doc.slug} ${doc.updatedAt}`
}

function ProseBody({ doc, emptyProseFallback }: DocBodyContext) {
  return <ReadOnlyTextBody key={doc.slug} doc={doc} emptyFallback={emptyProseFallback} />
}

/** A text that came from a file or from Google would be overwritten by its source, so it stays read-only. */
function EditableTextBody(ctx: DocBodyContext) {
  // If one of these marks appears while the text is open, the element changes from `TextBody` to
  // `ReadOnlyTextBody`, so the editor is unmounted although the key stays the same.
  const { doc, kind, holdEditing } = ctx
  if (!isEditableViewerKind(kind) || doc.googleSyncState || doc.hasOriginal) return ProseBody(ctx)
  return (
    <TextBody key={doc.slug} doc={doc} holdEditing={holdEditing} fallback={<Skeleton className="h-24 max-w-3xl" />} />
  )
}
