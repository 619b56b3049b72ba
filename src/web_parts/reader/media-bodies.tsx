/*
 * Shows image and video documents as a figure, with the document's text as caption when it has
 * any. Both bodies pass through one frame, which checks the download permission first. An image
 * loads straight from its source address, while the video player first fetches a signed one. After
 * a playback error the player notes where it stopped, fetches the address again and resumes from
 * there; refs carry that spot and the retry mark from one video element to the next.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { z } from 'zod'
import { cx } from '../../renderer/shared/cx'
import { sourceHref, sourceSignedUrlHref } from '../editor/viewer/document-addresses'
import {
  imageAlt,
  VIDEO_LOAD_ERROR,
  VIDEO_LOADING,
  VIDEO_PLAYBACK_ERROR,
  videoLabel,
} from '../editor/viewer/reader-copy'
import { reportFailure } from '../runtime/failures/describe-failure'
import { RequestFailure } from '../runtime/failures/request-failure'
import { useAsync } from '../runtime/query/use-async'
import { webFetch } from '../runtime/relay/web-fetch'
import type { BodyProps, ReaderFetch } from './doc-body-context'
import { NoticeBody } from './notice-bodies'
import { ReadOnlyTextBody } from './read-only-text-body'
import { hasText } from './reader-view'
import { ViewerNote } from './viewer-pieces'

/** Fixed, so that the text below stays put when the video arrives. */
const PLAYER_SIZE = 'aspect-video w-full max-w-3xl'

/**
 * An empty address has to fail here, as an error. Past this point the player would take it for one
 * that is still loading.
 */
const signedUrlSchema = z.object({ url: z.string().min(1) })

/** The element loads the file itself, which the desktop app doesn't serve: its page shows picture documents. */
export function ImageBody({ ctx }: BodyProps) {
  const { slug, title } = ctx.doc
  return (
    <MediaFigure ctx={ctx}>
      <img src={sourceHref(slug)} alt={imageAlt(title)} className="max-w-full rounded-card border border-border" />
    </MediaFigure>
  )
}

export function VideoBody({ ctx }: BodyProps) {
  return (
    <MediaFigure ctx={ctx}>
      <DocReaderVideoPlayer slug={ctx.doc.slug} title={ctx.doc.title} />
    </MediaFigure>
  )
}

function MediaFigure({ ctx, children }: BodyProps & { readonly children: ReactNode }) {
  // The children are created by then but not mounted, so a person without permission causes no
  // request for the image or for the video's address.
  if (!ctx.canDownloadSource) return <NoticeBody ctx={ctx} variant="source-denied" />
  return (
    <figure>
      {children}
      {hasText(ctx.doc) && (
        <figcaption className="mt-4">
          <ReadOnlyTextBody key={ctx.doc.slug} doc={ctx.doc} />
        </figcaption>
      )}
    </figure>
  )
}

type VideoPlayerProps = { readonly slug: string; readonly title: string; readonly urlFetch?: ReaderFetch }

/** Plays from a signed address. That expires, so after a playback error it asks once for a new one. */
function DocReaderVideoPlayer({ slug, title, urlFetch = webFetch }: VideoPlayerProps) {
  const { data: url, error, isLoading, refetch } = useAsync(() => readVideoUrl(slug, urlFetch))
  const [hasPlaybackFailed, setPlaybackFailed] = useState(false)
  // Refs, because neither value is drawn and both must outlast the video element, which
  // `key={url}` replaces when the address changes.
  const hasRetried = useRef(false)
  const stoppedAt = useRef({ seconds: Number.NaN, wasPlaying: false }) // At no spot yet.
  // In an effect, so that one error is reported once and not again on each render.
  useEffect(() => {
    if (error) reportFailure(error, { context: 'cortex.reader.video_source_url' })
  }, [error])

  function onPlaybackError({ currentTime: seconds, paused }: HTMLVideoElement) {
    // Still set only if the retried video failed before its first frame loaded, since
    // `onLoadedData` clears it. A video that plays for a while after a retry may therefore retry
    // again.
    if (hasRetried.current) {
      console.warn('cortex.reader.video_playback_failed', { slug })
      return setPlaybackFailed(true)
    }
    console.warn('cortex.reader.video_playback_retry', { slug })
    hasRetried.current = true
    // Failing twice at one spot is the file's fault, and resuming there would never end.
    const isSameSpot = Math.abs(seconds - stoppedAt.current.seconds) < 1
    // A first stop at 40 s is compared with NaN, which is never near, so playback resumes at 40.
    // If it stops again at 40.5, that is less than 1 s away, and the video goes back to the start,
    // paused.
    stoppedAt.current = isSameSpot ? { seconds: 0, wasPlaying: false } : { seconds, wasPlaying: !paused }
    void refetch()
  }

  // Runs once the metadata is in, when the new element knows its length and can seek. On a first
  // load the spot is NaN, `NaN > 0` is false, and the video stays at its start. Setting `autoplay`
  // lets the browser start it when enough has loaded.
  function resume(video: HTMLVideoElement) {
    const { seconds, wasPlaying } = stoppedAt.current
    if (seconds > 0) video.currentTime = seconds
    video.autoplay = wasPlaying
  }

  // Comes before the loading check, so a failure isn't hidden behind the loading note. Both notes
  // keep the player's size.
  if (error || hasPlaybackFailed) {
    return (
      <ViewerNote role="alert" size={PLAYER_SIZE}>
        {error ? VIDEO_LOAD_ERROR : VIDEO_PLAYBACK_ERROR}
      </ViewerNote>
    )
  }
  if (isLoading || !url) return <ViewerNote size={PLAYER_SIZE}>{VIDEO_LOADING}</ViewerNote>
  return (
    // biome-ignore lint/a11y/useMediaCaption: an upload has no captions. Its text stands below it.
    <video
      key={url}
      src={url}
      controls
      playsInline
      preload="metadata"
      aria-label={videoLabel(title)}
      onError={({ currentTarget }) => onPlaybackError(currentTarget)}
      onLoadedMetadata={({ currentTarget }) => resume(currentTarget)}
      onLoadedData={() => {
        hasRetried.current = false
      }}
      className={cx(PLAYER_SIZE, 'rounded-card bg-slab')}
    />
  )
}

async function readVideoUrl(slug: string, urlFetch: ReaderFetch): Promise<string> {
  const response = await urlFetch(sourceSignedUrlHref(slug))
  if (!response.ok) throw await RequestFailure.fromResponse(response)
  // A body that isn't JSON becomes null and ends in the same error as a missing address.
  const { data } = signedUrlSchema.safeParse(await response.json().catch(() => null))
  if (!data) throw new Error('video_source_url_missing')
  return data.url
}
