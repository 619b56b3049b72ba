/*
 * Reads a picture's source file through the bridge, turns its bytes into a data URL and shows it
 * in a figure with an optional caption. The state from useRead picks between skeleton, failure
 * with a retry, and image. An answer that calls for a newer app draws nothing here but is reported
 * to the parent, which then shows something else.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import type { DocumentWithReader } from '../../../../bridge/cortex/cortex-document'
import { errorName } from '../../../../bridge/error-name'
import { useRead } from '../../../shared/reads/use-read'
import { FailedState } from '../../../shared/states/failed-state'
import { DOCUMENT_COPY as COPY } from '../document-copy'
import { ReaderNote, ViewerSkeleton } from './reader-pieces'

type PictureRead = { readonly status: 'ready'; readonly src: string } | { readonly status: 'failed' | 'needs-newer' }

const FAILED = { status: 'failed' } as const

/** A document that is a picture, read from its own file. */
export function CortexFilePicture({
  document,
  onNeedsNewer,
}: {
  document: DocumentWithReader
  onNeedsNewer: () => void
}) {
  const { slug, title, body, reader, canDownloadSource } = document
  // The null key keeps a picture that may not be downloaded from being requested at all.
  const { state, retry } = useRead({
    key: canDownloadSource ? slug : null,
    read: () => readPicture(slug),
    rejected: FAILED,
    logName: 'cortex.picture_read_failed',
  })
  // Holds the state whose image the browser couldn't decode, not a flag. Once a retry brings a new
  // state object, the comparison below no longer matches and the failure clears by itself.
  const [undecodable, setUndecodable] = useState<typeof state>()
  const hasFailed = state.status === 'failed' || state === undecodable
  // The parent passes a new function on each render. As an effect event it is called in its newest
  // form without making the effect run again.
  const reportNeedsNewer = useEffectEvent(onNeedsNewer)
  useEffect(() => {
    if (state.status === 'needs-newer') reportNeedsNewer()
  }, [state])

  // A web_only body has no markdown, so its caption comes from the reader's text. One of nothing
  // but spaces is trimmed to nothing and left out.
  const caption = (body.kind === 'web_only' ? reader.contentMarkdown : body.markdown)?.trim()
  return (
    <figure>
      {!canDownloadSource && <ReaderNote>{COPY.pictureNotAllowed}</ReaderNote>}
      {canDownloadSource && state.status === 'loading' && <ViewerSkeleton label={COPY.pictureLoading} />}
      {hasFailed && <FailedState onRetry={retry}>{COPY.pictureFailed}</FailedState>}
      {state.status === 'ready' && !hasFailed && (
        <img
          src={state.src}
          alt={title}
          className="max-w-full rounded-card border border-border"
          onError={() => setUndecodable(state)}
        />
      )}
      {caption && <figcaption className="measure mt-3 whitespace-pre-wrap text-secondary">{caption}</figcaption>}
    </figure>
  )
}

async function readPicture(slug: string): Promise<PictureRead> {
  // A rejected call becomes null, which fails the checks below like any other unusable answer.
  const answer = await vemra.cortex.viewerRead({ slug, what: 'source' }).catch((error) => {
    console.error('cortex.picture_read_failed', { error: errorName(error) })
    return null
  })
  if (answer?.kind === 'needs-newer') return { status: 'needs-newer' }
  if (answer?.kind !== 'answer' || answer.status !== 200) return FAILED
  // “image/png; charset=binary” is cut to “image/png”. A missing type, or one such as
  // “application/octet-stream”, fails.
  const type = answer.contentType?.split(';')[0]?.trim()
  if (!type?.startsWith('image/')) return FAILED
  return new Promise((resolve) => {
    const file = new FileReader()
    // loadend fires after success and after failure, so the promise settles either way. After a
    // failed read the result is null, which gives FAILED.
    file.onloadend = () => resolve(typeof file.result === 'string' ? { status: 'ready', src: file.result } : FAILED)
    file.readAsDataURL(new Blob([new Uint8Array(answer.body)], { type }))
  })
}
