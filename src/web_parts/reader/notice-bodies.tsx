/*
 * Builds the bodies that stand in for a document that isn't previewed. `NoticeBody` has
 * `resolveViewerFallbackNotice` turn a variant and four facts about the document into the notice's
 * props, and puts the extracted text below it. The other components fix the variant, and the Drive
 * one adds a link as children.
 */
import type { ReactNode } from 'react'
import { DRIVE_OPEN_LABEL, resolveViewerFallbackNotice, type ViewerFallbackVariant } from '../editor/viewer/reader-copy'
import type { BodyProps } from './doc-body-context'
import { FallbackNotice } from './fallback-notice'
import { ReadOnlyTextBody } from './read-only-text-body'
import { hasText } from './reader-view'
import { OutsideLink } from './viewer-pieces'

type NoticeBodyProps = BodyProps & { readonly variant: ViewerFallbackVariant; readonly children?: ReactNode }

/** Says why a file isn't shown, above the text that was read from it. The children go into the notice. */
export function NoticeBody({ ctx: { doc, canDownloadSource }, variant, children }: NoticeBodyProps) {
  // Feeds the notice and also decides whether the text body is rendered, so the two can't
  // disagree.
  const hasExtractedText = hasText(doc)
  // A missing and an empty `sourceUrl` both count as no link.
  const facts = { slug: doc.slug, hasExtractedText, canDownloadSource, hasSourceLink: Boolean(doc.sourceUrl) }
  return (
    <div className="grid grid-cols-1 gap-6">
      <FallbackNotice {...resolveViewerFallbackNotice({ variant, ...facts })}>{children}</FallbackNotice>
      {hasExtractedText && <ReadOnlyTextBody key={doc.slug} doc={doc} />}
    </div>
  )
}

export function MissingOriginalBody({ ctx }: BodyProps) {
  return <NoticeBody ctx={ctx} variant="no-original" />
}

export function NoInlineRendererBody({ ctx }: BodyProps) {
  return <NoticeBody ctx={ctx} variant="no-preview" />
}

export function DriveBody({ ctx }: BodyProps) {
  return (
    <NoticeBody ctx={ctx} variant="drive">
      <OutsideLink href={ctx.doc.sourceUrl}>{DRIVE_OPEN_LABEL}</OutsideLink>
    </NoticeBody>
  )
}
