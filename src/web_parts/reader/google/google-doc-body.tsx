/*
 * Shows a Google document under its Google header, as formatted Markdown when a reading copy is
 * stored and as plain text otherwise. The body hands a render function to the embed, which calls
 * it below the header. The plain text with its notice serves two cases: no reading copy, and a
 * reading copy that fails to render.
 */
import { type ReactNode, useCallback } from 'react'
import { defaultUrlTransform, type UrlTransform } from 'react-markdown'
import { CORTEX_PICTURE_FILE } from '../../../bridge/cortex/cortex-picture'
import { ErrorBoundary } from '../../../renderer/shared/layout/error-boundary'
import { GOOGLE_DOC_TEXT_COPY_NOTICE } from '../../editor/viewer/google-copy'
import type { BodyProps } from '../doc-body-context'
import { Markdown } from '../markdown'
import { ReadOnlyTextBody } from '../read-only-text-body'
import { DocReaderGoogleEmbed, TextCopyNote } from './google-header'

/** A Google document, from the reading copy that was stored at its last sync. Without one, its plain text. */
export function GoogleDocBody({ ctx: { doc, emptyProseFallback } }: BodyProps) {
  const readingCopy = doc.googleRenderMarkdown
  const text = <ReadOnlyTextBody doc={doc} emptyFallback={emptyProseFallback} />
  const textCopy = (
    <>
      <TextCopyNote>{GOOGLE_DOC_TEXT_COPY_NOTICE}</TextCopyNote>
      {text}
    </>
  )

  function renderText() {
    if (readingCopy === null) return textCopy
    // A blank copy is not a missing one: the text then stands without the text-copy notice, and
    // `emptyProseFallback` can still apply.
    if (readingCopy.trim() === '') return text
    return (
      <GoogleDocRenderBoundary slug={doc.slug} fallback={textCopy}>
        <GoogleDocMarkdown documentId={doc.id}>{readingCopy}</GoogleDocMarkdown>
      </GoogleDocRenderBoundary>
    )
  }

  return <DocReaderGoogleEmbed doc={doc} kind="google-doc" renderText={renderText} />
}

type BoundaryProps = { readonly slug: string; readonly fallback: ReactNode; readonly children: ReactNode }

/**
 * A failed render costs only the formatting. The header lies outside this boundary and stays, and
 * the plain text takes the Markdown's place.
 */
function GoogleDocRenderBoundary({ slug, fallback, children }: BoundaryProps) {
  return (
    <ErrorBoundary
      fallback={() => fallback}
      onError={(error) => console.warn('cortex.reader.google_doc_render_failed', { slug, error: String(error) })}
    >
      {children}
    </ErrorBoundary>
  )
}

/** A picture that is named by its file alone is one of those stored under the document's id. */
function GoogleDocMarkdown({ documentId, children }: { readonly documentId: string; readonly children: string }) {
  // Kept stable per document, because `Markdown` memoizes its parse by props, and a new function
  // on each render would parse the text again. Only a `src` is rewritten; a link to the same file
  // name goes through the default transform.
  const urlTransform = useCallback<UrlTransform>(
    (url, key) =>
      key === 'src' && CORTEX_PICTURE_FILE.test(url)
        ? `/api/attachments/images/doc/${documentId}/${url}`
        : defaultUrlTransform(url),
    [documentId],
  )
  return (
    <Markdown variant="document" urlTransform={urlTransform} className="framed-figures">
      {children}
    </Markdown>
  )
}
