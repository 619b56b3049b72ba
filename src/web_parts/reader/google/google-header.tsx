/*
 * Frames the text of a Google file: a card with the kind, the address and a link, then whatever
 * the caller's `renderText` returns. The fallback for sheets and decks goes through the same
 * embed, with a notice above the stored text. Without a source address the card is left out and
 * the text stands alone.
 */
import type { ReactNode } from 'react'
import { viewerIcon } from '../../../renderer/shared/cortex/cortex-icons'
import { CortexIcon } from '../../../renderer/shared/icons/cortex-icon'
import {
  GOOGLE_KIND_LABEL,
  GOOGLE_OPEN_LABEL,
  type GoogleKind,
  googleTextFallbackNotice,
} from '../../editor/viewer/google-copy'
import type { BodyProps } from '../doc-body-context'
import { ReadOnlyTextBody } from '../read-only-text-body'
import type { DocReaderView } from '../reader-view'
import { OutsideLink, VIEWER_CARD_CLASS } from '../viewer-pieces'

export const GOOGLE_HEADER_CLASS = 'flex min-h-11 items-center gap-3 py-1 pr-1.5 pl-3'

/** What the file is, where it lives, and the way there. */
export function GoogleHeader({ kind, url }: { readonly kind: GoogleKind; readonly url: string }) {
  return (
    <div className={GOOGLE_HEADER_CLASS}>
      <span className="flex shrink-0 items-center gap-2 type-strong">
        <CortexIcon name={viewerIcon(kind)} size={14} />
        {GOOGLE_KIND_LABEL[kind]}
      </span>
      <span data-tip={url} className="min-w-0 flex-1 truncate text-muted type-caption">
        {url}
      </span>
      <OutsideLink href={url} variant="quiet">
        {GOOGLE_OPEN_LABEL[kind]}
      </OutsideLink>
    </div>
  )
}

type GoogleEmbedProps = {
  readonly doc: DocReaderView
  readonly kind: GoogleKind
  /**
   * Called as a plain function during the embed's render, so hooks inside it would belong to the
   * embed. If it is left out, the header stands alone.
   */
  readonly renderText?: (doc: DocReaderView) => ReactNode
}

/** The header over the file's text. No page of Google's is embedded. */
export function DocReaderGoogleEmbed({ doc, kind, renderText }: GoogleEmbedProps) {
  return (
    <div className="grid max-w-3xl grid-cols-1 gap-6">
      {doc.sourceUrl && (
        <div className={VIEWER_CARD_CLASS}>
          <GoogleHeader kind={kind} url={doc.sourceUrl} />
        </div>
      )}
      {renderText?.(doc)}
    </div>
  )
}

/** For a sheet or a deck that can't be shown as one: says so, over its text. */
export function GoogleTextFallback({ ctx, kind }: BodyProps & { readonly kind: GoogleKind }) {
  return (
    <DocReaderGoogleEmbed
      doc={ctx.doc}
      kind={kind}
      renderText={(doc) => (
        <>
          <TextCopyNote>{googleTextFallbackNotice(kind)}</TextCopyNote>
          <ReadOnlyTextBody doc={doc} emptyFallback={ctx.emptyProseFallback} />
        </>
      )}
    />
  )
}

/**
 * The embed's grid puts 1.5rem between its children, and the negative margin takes back 1rem, so
 * the note sits 0.5rem below the card. With no card the note is the grid's first child, and
 * `first:mt-0` drops the pull. Callers return it in a fragment, which keeps it a direct child of
 * that grid.
 */
export function TextCopyNote({ children }: { readonly children: string }) {
  return (
    <p role="note" className="-mt-4 px-3 text-muted type-caption first:mt-0">
      {children}
    </p>
  )
}
