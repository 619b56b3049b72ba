/*
 * Chooses how a deck is shown and moves on when a way fails. The PDF component reports a reason,
 * which decides the next path, while the connector can only lead to the fallback.
 */
import { useState } from 'react'
import { webFetch } from '../../runtime/relay/web-fetch'
import type { BodyProps, ReaderFetch } from '../doc-body-context'
import { deriveGooglePreviewUrl } from '../google/google-addresses'
import { GoogleTextFallback } from '../google/google-header'
import { ConnectorSlideDeck } from './connector-slide-deck'
import { SlidesFallbackNotice } from './deck-notices'
import { type ExportFailureReason, PdfSlideDeck, type Rasterize } from './pdf-slide-deck'
import { useSlideMemory } from './slide-memory'

const DEFAULT_SLIDES_FETCH: ReaderFetch = webFetch

type DeckBodyProps = BodyProps & { readonly rasterize?: Rasterize; readonly slidesFetch?: ReaderFetch }

/** A Google Slides deck: from its PDF export, or else through the connector, or else as its text. It never goes back. */
export function GoogleSlideDeckBody({ ctx, rasterize, slidesFetch = DEFAULT_SLIDES_FETCH }: DeckBodyProps) {
  const { doc } = ctx
  const { publicExportPrivateRecently, rememberPublicExportPrivate } = useSlideMemory()
  // Read once, on mount: a deck lately found private skips the export request.
  const [path, setPath] = useState<'pdf' | 'connector' | 'fallback'>(() =>
    publicExportPrivateRecently(doc.id) ? 'connector' : 'pdf',
  )

  // A deck that is too large skips the connector as well. Only "private" is remembered for later
  // mounts.
  function leavePdfPath(reason: ExportFailureReason) {
    if (reason === 'private') rememberPublicExportPrivate(doc.id)
    const next = reason === 'too_large' ? 'fallback' : 'connector'
    // Checks the path at the time of the update, so a late or repeated report can't pull the deck
    // back from the fallback to the connector.
    setPath((current) => (current === 'pdf' ? next : current))
  }

  if (path === 'pdf') return <PdfSlideDeck ctx={ctx} rasterize={rasterize} onUnavailable={leavePdfPath} />
  if (path === 'connector') {
    return <ConnectorSlideDeck doc={doc} fetcher={slidesFetch} onUnavailable={() => setPath('fallback')} />
  }
  if (deriveGooglePreviewUrl(doc.sourceUrl, 'google-slide')) return <GoogleTextFallback ctx={ctx} kind="google-slide" />
  return <SlidesFallbackNotice sourceUrl={doc.sourceUrl} />
}
